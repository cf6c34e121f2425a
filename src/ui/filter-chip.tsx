/*
 * A one-line pill that the user presses to choose a filter, with an optional count after its
 * label. It holds no state: the parent passes `active` and hears of a press through `onPress`.
 * `active` and `dark` together give four looks, which depend on the order of the style lists,
 * since a later entry wins over an earlier one.
 */
import { Pressable } from 'react-native';

import { asChosen } from '@/platform/as-chosen';

import { useRevealed } from './chip-scroll';
import { Text } from './text';
import { ChipHeight, Font, hexA, LIGHT, ON_DARK, Radius, themedStyles, useColors } from './theme';

interface FilterChipProps {
  label: string;
  active: boolean;
  onPress: () => void;
  /**
   * Zero is shown as 0; only undefined leaves the count out.
   */
  count?: number;
  /** Stands on a dark sheet. */
  dark?: boolean;
}

export function FilterChip({ label, active, onPress, count, dark = false }: FilterChipProps) {
  const s = useStyles();
  const { onInk, chevron } = useColors();
  const quiet = dark ? ON_DARK.ink3 : chevron;
  // While active, the count takes the label's own colour at 0.65: `LIGHT.ink` on a dark sheet,
  // `onInk` elsewhere. Keep it in step with `darkActiveLabel` and `activeLabel`.
  const countColor = active ? hexA(dark ? LIGHT.ink : onInk, 0.65) : quiet;
  return (
    <Pressable
      accessibilityRole="button"
      {...asChosen(active)}
      onPress={onPress}
      onLayout={useRevealed(active)}
      style={[s.chip, dark && s.dark, active && (dark ? s.darkActive : s.active)]}
    >
      <Text
        numberOfLines={1}
        style={[
          s.label,
          dark && s.darkLabel,
          active && s.activeLabel,
          active && dark && s.darkActiveLabel,
        ]}
      >
        {label}
        {count !== undefined && <Text style={[s.count, { color: countColor }]}>{` ${count}`}</Text>}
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
  dark: { backgroundColor: ON_DARK.fill },
  darkActive: { backgroundColor: ON_DARK.ink },
  // The line height is fixed, or a Chinese name in an English label would push the text down.
  label: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink2 },
  activeLabel: { fontFamily: Font.semibold, color: c.onInk },
  darkLabel: { color: ON_DARK.ink2 },
  darkActiveLabel: { color: LIGHT.ink },
  count: { fontFamily: Font.medium },
}));
