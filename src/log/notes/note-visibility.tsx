/*
 * Offers two options side by side, the author alone or the whole family, inside a `NoteRow`. The
 * caller owns the choice: `value` and `locked` together decide which option is lit, and a tap on
 * the other one goes out through `onChange`. Once `locked` is set, no tap leads to a call any
 * more.
 */
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { strings } from '@/strings';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, whiteA } from '@/ui/theme';

import { NoteRow } from './note-row';

interface NoteVisibilityProps {
  /** True: the whole family may see the note. False: only its author. */
  value: boolean;
  /**
   * Called just for a real change: a tap on the option that is already lit is dropped.
   */
  onChange: (value: boolean) => void;
  /** Whether the family could see the note before. Then it can't be hidden any more. */
  locked?: boolean;
  uiLang: string;
  /** On a dark sheet. */
  dark?: boolean;
}

/** Whether a child keeps a note to itself. */
export function NoteVisibility({
  value,
  onChange,
  locked = false,
  uiLang,
  dark = false,
}: NoteVisibilityProps) {
  const s = useStyles();
  const { notes: t } = strings(uiLang);
  // The lock outranks the value: with `locked` true and `value` false, the family option is lit
  // all the same.
  const shown = locked || value;
  // The family option needs no lock of its own. While locked it is the selected one, and the press
  // handler ignores selected options.
  const options = [
    { family: false, label: t.visSelf, disabled: locked },
    { family: true, label: t.visFamily, disabled: false },
  ];
  return (
    <NoteRow label={t.visLabel} hint={t.visHint} dark={dark}>
      <View style={[s.track, dark && s.trackOnDark]}>
        {options.map(({ family, label, disabled }) => {
          // `family` is true in one option and false in the other, so exactly one of them is
          // selected.
          const selected = family === shown;
          return (
            <Pressable
              key={label}
              accessibilityRole="button"
              {...asChosen(selected)}
              aria-disabled={disabled}
              hitSlop={6}
              onPress={() => !selected && !disabled && onChange(family)}
              style={[s.option, selected && s.selected, disabled && s.disabled]}
            >
              <Text style={[s.label, dark && s.labelOnDark, selected && s.selectedLabel]}>
                {label}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </NoteRow>
  );
}

/**
 * On a dark sheet the selected option still gets the accent colours, because its styles come last
 * in the arrays.
 */
const useStyles = themedStyles((c) => ({
  track: {
    flexDirection: 'row',
    padding: 3,
    borderRadius: Radius.pill,
    backgroundColor: c.track,
  },
  trackOnDark: { backgroundColor: whiteA(0.12) },
  option: {
    height: 32,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
  },
  selected: { backgroundColor: c.accent },
  disabled: { opacity: 0.4 },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink2 },
  labelOnDark: { color: whiteA(0.86) },
  selectedLabel: { fontFamily: Font.semibold, color: c.onAccent },
}));
