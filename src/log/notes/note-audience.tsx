/*
 * Draws a row of chips that choose whom a note is about: one for all children, then one per child
 * in the order of `kids`. The choice lives with the caller: `value` comes in, a tap sends the
 * chip's id out through `onChange`, and the highlight moves when the new `value` comes back.
 * `null` is a real choice here, the one for all children, and not a missing one.
 */
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { type Child } from '@/store/children';
import { strings } from '@/strings';
import { ChipScroll } from '@/ui/chip-scroll';
import { Text } from '@/ui/text';
import { ChipHeight, Font, Radius, themedStyles, useColors, whiteA } from '@/ui/theme';

/** The margin of a sheet, which the chips reach across. */
const SHEET_SIDE = 24;

interface NoteAudienceProps {
  kids: readonly Pick<Child, 'id' | 'name'>[];
  /** The child that the note is about; null for all children. */
  value: string | null;
  /**
   * Also runs when the chip that is already chosen is tapped, with the same id again, so the
   * handler must bear repeated values.
   */
  onChange: (childId: string | null) => void;
  uiLang: string;
  /** On a dark sheet. */
  dark?: boolean;
}

/** Whom a note is about; a family with one child has nothing to choose. */
export function NoteAudience({ kids, value, onChange, uiLang, dark = false }: NoteAudienceProps) {
  const s = useStyles();
  const c = useColors();
  const { notes: t } = strings(uiLang);
  // Stands below the hooks on purpose: React needs the same hook calls on each render, also when a
  // second child joins while this is mounted.
  if (kids.length < 2) return null;
  return (
    <View>
      <Text style={[s.label, dark && s.labelOnDark]}>{t.forWho}</Text>
      <ChipScroll inset={SHEET_SIDE} fadeColor={dark ? c.immersive : c.sheet}>
        {[{ id: null, name: t.allKids }, ...kids].map(({ id, name }) => {
          // The chip for all children has the id null, so `value` null selects it. An id that is
          // not among `kids` leaves every chip unselected.
          const selected = id === value;
          return (
            <Pressable
              key={id}
              accessibilityRole="button"
              {...asChosen(selected)}
              hitSlop={{ top: 6, bottom: 6 }}
              onPress={() => onChange(id)}
              style={[s.chip, dark && s.chipOnDark, selected && s.selected]}
            >
              <Text
                numberOfLines={1}
                style={[s.name, dark && s.nameOnDark, selected && s.selectedName]}
              >
                {name}
              </Text>
            </Pressable>
          );
        })}
      </ChipScroll>
    </View>
  );
}

/**
 * Later entries of a style array win, so the selected colours must stay behind the dark ones in
 * the arrays above.
 */
const useStyles = themedStyles((c) => ({
  label: {
    marginBottom: 8,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
  },
  labelOnDark: { color: whiteA(0.62) },
  chip: {
    height: ChipHeight,
    maxWidth: 180,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  chipOnDark: { backgroundColor: whiteA(0.12) },
  selected: { backgroundColor: c.accent },
  name: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink2 },
  nameOnDark: { color: whiteA(0.86) },
  selectedName: { fontFamily: Font.semibold, color: c.onAccent },
}));
