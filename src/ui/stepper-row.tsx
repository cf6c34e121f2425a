/*
 * Shows a number between a minus and a plus button, and swaps it for a text field while the user
 * types. The owner holds the value; the row itself keeps only the unfinished text. Enter, blur, a
 * step and unmounting all end typing through `settle`, which brings the number within the bounds
 * and reports it only if it differs from `value`.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, TextInput, View } from 'react-native';

import { digitsIn } from '@/lib/digits';
import { useLatest } from '@/lib/use-latest';

import { IconMinus, IconPlus } from './icons';
import { Text } from './text';
import { Font, ON_DARK, themedStyles, useColors } from './theme';
import { useTypedDigits } from './use-typed-digits';

const DOUBLE_TAP_MS = 300;

interface StepperRowProps {
  label: string;
  value: number;
  onChange: (value: number) => void;
  min: number;
  max: number;
  step?: number;
  format: (value: number) => string;
  /** Two quick taps on the value open a field for it. */
  typeable?: boolean;
  /** Stands on a dark sheet. */
  dark?: boolean;
}

/** A number between two bounds, in steps or typed. */
export function StepperRow(props: StepperRowProps) {
  const {
    label,
    value,
    onChange,
    min,
    max,
    step = 1,
    format,
    typeable = false,
    dark = false,
  } = props;
  const s = useStyles();
  const [draft, setShown] = useState<string | null>(null);
  // The draft once more, for `settle`: the state changes only with the next render, so a second
  // call before that would still find the old text and report it again.
  const typing = useRef<string | null>(null);
  const setDraft = (text: string | null) => {
    typing.current = text;
    setShown(text);
  };
  // The length passed on is that of `max`, so 2 for a maximum of 20. A 25 can therefore still be
  // typed, and is left to `clamp`.
  const typed = useTypedDigits(draft ?? '', (text) => digitsIn(text, String(max).length), setDraft);
  const tappedAt = useRef(0);
  const clamp = (number: number) => Math.min(max, Math.max(min, number));

  /** Ends typing, and returns the value that holds from then on. */
  const settle = () => {
    // An empty field keeps the old value, but "0" is a text like any other and counts as typed.
    // With bounds of 0 and 20, "25" becomes 20.
    const typed = typing.current ? clamp(parseInt(typing.current, 10)) : value;
    setDraft(null);
    if (typed !== value) onChange(typed);
    return typed;
  };
  const move = (direction: 1 | -1) => {
    // `value` is still the old one here, even if `settle` has just reported another. With 4 in the
    // row and 9 typed, a plus must count from 9: the owner hears 9, then 10.
    const base = settle();
    const next = clamp(base + direction * step);
    // At a bound there is nothing to report.
    if (next !== base) onChange(next);
  };
  const tap = () => {
    const now = Date.now();
    if (now - tappedAt.current < DOUBLE_TAP_MS) {
      // Forgets the pair, so that a tap soon after the field has closed counts as a first one
      // again.
      tappedAt.current = 0;
      setDraft(String(value));
    } else {
      // A tap that comes too late begins a new pair: of taps at 0, 400 and 600 ms, the third opens
      // the field.
      tappedAt.current = now;
    }
  };

  // A row that goes away in the middle of typing keeps what was typed.
  const latest = useLatest(settle);
  // Only the cleanup does something. Through `latest` it calls a current `settle`, as the one from
  // the first render would know only the first `value` and `onChange`. If nobody was typing, it
  // reports nothing.
  useEffect(() => () => void latest.current(), [latest]);

  const valueStyle = [s.value, dark && s.onDark];
  return (
    <View style={s.row}>
      <Text style={[s.label, dark && s.onDark]}>{label}</Text>
      <StepButton dark={dark} icon={IconMinus} label={`${label} −`} onPress={() => move(-1)} />
      {draft !== null ? (
        <TextInput
          autoFocus
          selectTextOnFocus
          accessibilityLabel={label}
          allowFontScaling={false}
          keyboardType="number-pad"
          returnKeyType="done"
          {...typed}
          onBlur={() => void settle()}
          onSubmitEditing={() => void settle()}
          style={[s.value, s.field, dark && s.onDark]}
        />
      ) : typeable ? (
        <Pressable accessibilityRole="button" hitSlop={8} onPress={tap}>
          <Text style={valueStyle}>{format(value)}</Text>
        </Pressable>
      ) : (
        <Text style={valueStyle}>{format(value)}</Text>
      )}
      <StepButton dark={dark} icon={IconPlus} label={`${label} ＋`} onPress={() => move(1)} />
    </View>
  );
}

interface StepButtonProps {
  /**
   * The component, not an element, because the button chooses its size and colour.
   */
  icon: typeof IconPlus;
  label: string;
  dark: boolean;
  onPress: () => void;
}

function StepButton({ icon: Icon, label, dark, onPress }: StepButtonProps) {
  const s = useStyles();
  const { ink2 } = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={6}
      onPress={onPress}
      style={({ pressed }) => [
        s.button,
        dark && s.darkButton,
        pressed && (dark ? s.darkPressed : s.pressed),
      ]}
    >
      <Icon size={15} strokeWidth={2.4} color={dark ? ON_DARK.ink : ink2} />
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  label: { flex: 1, fontFamily: Font.medium, fontSize: 14, color: c.ink },
  value: {
    minWidth: 44,
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: c.ink,
  },
  field: {
    width: 56,
    padding: 0,
    borderBottomWidth: 1.5,
    borderBottomColor: c.accent,
    outlineWidth: 0,
  },
  button: {
    width: 30,
    height: 30,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: c.surfaceAlt,
  },
  pressed: { backgroundColor: c.track },
  darkButton: { backgroundColor: ON_DARK.fill },
  darkPressed: { backgroundColor: ON_DARK.pressed },
  onDark: { color: ON_DARK.ink },
}));
