import { Pressable } from 'react-native';

import { Text } from './text';
import { ChipHeight, Font, hexA, Radius, themedStyles, useColors } from './theme';

interface FilterChipProps {
  label: string;
  active: boolean;
  onPress: () => void;
  count?: number;
}

export function FilterChip({ label, active, onPress, count }: FilterChipProps) {
  const s = useStyles();
  const c = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      aria-selected={active}
      onPress={onPress}
      style={[s.chip, active && s.active]}
    >
      <Text numberOfLines={1} style={[s.label, active && s.activeLabel]}>
        {label}
        {count !== undefined && (
          <Text style={[s.count, { color: active ? hexA(c.onInk, 0.65) : c.chevron }]}>
            {` ${count}`}
          </Text>
        )}
      </Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  chip: {
    height: ChipHeight,
    paddingHorizontal: 13,
    borderRadius: Radius.pill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: c.surface,
  },
  active: { backgroundColor: c.ink },
  // Else a Chinese name in an English label pushes it down.
  label: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink2 },
  activeLabel: { fontFamily: Font.semibold, color: c.onInk },
  count: { fontFamily: Font.medium },
}));
