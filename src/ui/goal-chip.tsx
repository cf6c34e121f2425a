import { Pressable } from 'react-native';

import { Text } from './text';
import { Font, Radius, themedStyles, wash } from './theme';

interface GoalChipProps {
  label: string;
  active: boolean;
  onPress: () => void;
  /** For one that adds to the others. */
  dashed?: boolean;
}

export function GoalChip({ label, active, onPress, dashed = false }: GoalChipProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      aria-selected={active}
      onPress={onPress}
      style={[s.chip, dashed && s.dashed, active && s.active]}
    >
      <Text style={[s.label, active && s.activeLabel]}>{label}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  chip: {
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: Radius.pill,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: c.surface,
  },
  dashed: { backgroundColor: 'transparent', borderStyle: 'dashed', borderColor: wash(c, 0.22) },
  active: { backgroundColor: c.accent, borderColor: 'transparent' },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 17, color: c.ink2 },
  activeLabel: { fontFamily: Font.semibold, color: c.onAccent },
}));
