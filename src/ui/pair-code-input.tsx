import { useState } from 'react';
import { TextInput, View } from 'react-native';

import { sentCodeIn } from '@/lib/digits';

import { Text } from './text';
import { Font, themedStyles } from './theme';
import { useTypedDigits } from './use-typed-digits';

const LENGTH = 6;
const GROUPS = [
  [0, 1, 2],
  [3, 4, 5],
];

interface PairCodeInputProps {
  /** Up to six digits. */
  code: string;
  onChange: (code: string) => void;
  autoFocus?: boolean;
  label: string;
}

/** Six boxes for the code that a parent's phone shows; one field over them takes the digits. */
export function PairCodeInput({ code, onChange, autoFocus, label }: PairCodeInputProps) {
  const s = useStyles();
  const [focused, setFocused] = useState(false);
  const typed = useTypedDigits(code, sentCodeIn, onChange);
  const at = Math.min(code.length, LENGTH - 1);
  return (
    <View style={s.boxes}>
      {GROUPS.map((group, index) => (
        <View key={index} aria-hidden style={s.group}>
          {index > 0 && <View style={s.dash} />}
          {group.map((place) => (
            <View key={place} style={[s.box, focused && place === at && s.current]}>
              <Text style={s.digit}>{code[place] ?? ''}</Text>
            </View>
          ))}
        </View>
      ))}
      <TextInput
        accessibilityLabel={label}
        {...typed}
        autoFocus={autoFocus}
        inputMode="numeric"
        autoComplete="one-time-code"
        caretHidden
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        style={s.input}
      />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  // On a narrow phone the boxes give way, so that the card around them keeps its edge.
  boxes: { flexDirection: 'row', justifyContent: 'center', gap: 8, maxWidth: '100%' },
  group: { flexDirection: 'row', alignItems: 'center', gap: 8, flexShrink: 1 },
  dash: { width: 8, height: 2, borderRadius: 1, backgroundColor: c.hairline },
  box: {
    width: 42,
    flexShrink: 1,
    height: 54,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    borderWidth: 1.5,
    borderColor: c.hairline,
    backgroundColor: c.surface,
  },
  current: { borderColor: c.accent },
  digit: { fontFamily: Font.bold, fontSize: 24, color: c.ink },
  input: {
    position: 'absolute',
    inset: 0,
    // iOS passes no touches to a field that is fully transparent.
    opacity: 0.011,
    // Browsers zoom in on smaller text.
    fontSize: 16,
  },
}));
