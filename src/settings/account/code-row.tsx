/*
 * Draws the input for a one-time code beside its send button. It keeps neither the code nor the
 * countdown itself: both come from the parent, and edits, sending and submitting go back through
 * callbacks. The button's label follows the same two values that disable it, so it tells the user
 * why it can't be pressed.
 */
import { type Ref } from 'react';
import { Pressable, type TextInput, View } from 'react-native';

import { sentCodeIn } from '@/lib/digits';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';
import { useTypedDigits } from '@/ui/use-typed-digits';

interface CodeRowProps {
  /**
   * Lets the parent move the focus here, as `useCodeSending` does once a code has been sent.
   */
  field: Ref<TextInput>;
  code: string;
  sending: boolean;
  /** Left until another code can be sent. */
  seconds: number;
  onChange: (code: string) => void;
  onSend: () => void;
  onSubmit: () => void;
}

/** The field for a code that the user was sent, and the button that asks for one. */
export function CodeRow(props: CodeRowProps) {
  const { field, code, sending, seconds, onChange, onSend, onSubmit } = props;
  const { loginPage: t } = useStrings();
  const s = useStyles();
  // These props are spread over the field below, and tie what it shows and what is typed to `code`
  // and `onChange`.
  const typed = useTypedDigits(code, sentCodeIn, onChange);
  // The button is blocked while a request runs and also during the countdown after it. With
  // `sending` false and 40 seconds left, it reads "40s" and stays disabled.
  const waits = sending || seconds > 0;
  return (
    <View style={s.row}>
      <TextField
        ref={field}
        label={t.fieldCode}
        placeholder={t.codePh}
        inputMode="numeric"
        autoComplete="one-time-code"
        textContentType="oneTimeCode"
        {...typed}
        onSubmitEditing={onSubmit}
        style={s.field}
      />
      <Pressable
        accessibilityRole="button"
        disabled={waits}
        onPress={onSend}
        style={[s.send, waits && s.waits]}
      >
        <Text style={s.label}>
          {sending ? t.sending : seconds > 0 ? `${seconds}s` : t.sendCode}
        </Text>
        {/* The button keeps the width of its widest label. */}
        {[t.sendCode, t.sending].map((label) => (
          <Text key={label} aria-hidden style={[s.label, s.ghost]}>
            {label}
          </Text>
        ))}
      </Pressable>
    </View>
  );
}

/**
 * The `ghost` labels have no height but still count towards the button's width. Digits of equal
 * width keep the countdown from shifting as it runs.
 */
const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', gap: 10, marginTop: 12 },
  field: { flex: 1, minWidth: 0 },
  send: {
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: Radius.inner,
    backgroundColor: c.tint,
  },
  waits: { opacity: 0.5 },
  label: {
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    fontVariant: ['tabular-nums'],
    color: c.tintInk,
  },
  ghost: { height: 0, opacity: 0 },
}));
