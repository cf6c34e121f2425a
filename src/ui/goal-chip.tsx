/*
 * A pill that the user presses to choose one option, drawn for a page, a card or a dark sheet. The
 * parent owns the choice: it passes `active` and is told of presses through `onPress`. The looks
 * are layered in one style list, from the plain chip through its surroundings and dashes to the
 * active state, and the later layers win.
 */
import { Pressable } from 'react-native';

import { asChosen } from '@/platform/as-chosen';

import { useRevealed } from './chip-scroll';
import { Text } from './text';
import { Font, ON_DARK, Radius, themedStyles, wash } from './theme';

interface GoalChipProps {
  label: string;
  active: boolean;
  onPress: () => void;
  /** For a chip that adds something, such as another language. */
  dashed?: boolean;
  /** Stands on a dark sheet. */
  dark?: boolean;
  /** Stands on a card. Cards have the usual colour of a chip, so this one gets another. */
  onCard?: boolean;
}

export function GoalChip(props: GoalChipProps) {
  const { label, active, onPress, dashed = false, dark = false, onCard = false } = props;
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      {...asChosen(active)}
      onPress={onPress}
      onLayout={useRevealed(active)}
      style={[
        s.chip,
        dark && s.dark,
        onCard && s.onCard,
        dashed && (dark ? s.darkDashed : s.dashed),
        active && s.active,
      ]}
    >
      <Text style={[s.label, dark && s.darkLabel, active && s.activeLabel]}>{label}</Text>
    </Pressable>
  );
}

/**
 * The border is 1 wide on each kind of chip and transparent unless dashed, so dashes don't change
 * the size. `active` stands last in the list and makes the border transparent again: a dashed chip
 * loses its dashes while chosen, and the accent fill is the same on a dark sheet as on a card.
 */
const useStyles = themedStyles((c) => ({
  chip: {
    maxWidth: '100%',
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: Radius.pill,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: c.surface,
  },
  dashed: { backgroundColor: 'transparent', borderStyle: 'dashed', borderColor: wash(c, 0.22) },
  dark: { backgroundColor: ON_DARK.fill },
  onCard: { backgroundColor: c.chipSoft },
  darkDashed: {
    backgroundColor: 'transparent',
    borderStyle: 'dashed',
    borderColor: ON_DARK.line,
  },
  active: { backgroundColor: c.accent, borderColor: 'transparent' },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 17, color: c.ink2 },
  darkLabel: { color: ON_DARK.ink2 },
  activeLabel: { fontFamily: Font.semibold, color: c.onAccent },
}));
