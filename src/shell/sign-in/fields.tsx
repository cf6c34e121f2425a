/*
 * Builds the rows of the sign-in form: a card that separates its rows, a plain labelled field, and
 * two fields made from it for passwords and for codes that are sent to the user. The special
 * fields pass their own button through `after` and leave the text itself to the caller. The code
 * field doesn't count the seconds or send anything; it draws what `sending` and `wait` say.
 */
import { Children, type ReactNode, type Ref, useState } from 'react';
import { Pressable, TextInput, type TextInputProps, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { sentCodeIn } from '@/lib/digits';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';
import { useTypedDigits } from '@/ui/use-typed-digits';

/** Rows with a line between them; a row that is not there takes no line. */
export function FormCard({ children }: { children: ReactNode }) {
  const s = useStyles();
  // `toArray` drops null, undefined and booleans, so the first row that is really there gets index
  // 0 and no line. With the children [false, A, B], A is at 0 and B at 1, and only B has a line
  // above it. An element that renders nothing by itself still counts as a row.
  return (
    <View style={s.card}>
      {Children.toArray(children).map((row, at) => (
        <View key={at} style={at > 0 && s.separated}>
          {row}
        </View>
      ))}
    </View>
  );
}

interface FieldProps extends TextInputProps {
  label: string;
  ref?: Ref<TextInput>;
  before?: ReactNode;
  after?: ReactNode;
}

/**
 * The caller's props come after the defaults and can replace them, for example `autoCapitalize`.
 * The style comes last, so a style from the caller has no effect.
 */
export function Field({ label, before, after, ref, ...input }: FieldProps) {
  const s = useStyles();
  const { ink3 } = useColors();
  return (
    <View style={s.row}>
      <Text style={s.label}>{label}</Text>
      <View style={s.line}>
        {before}
        <TextInput
          ref={ref}
          accessibilityLabel={label}
          allowFontScaling={false}
          placeholderTextColor={ink3}
          autoCapitalize="none"
          autoCorrect={false}
          {...input}
          style={s.input}
        />
        {after}
      </View>
    </View>
  );
}

export const Rule = () => <View style={useStyles().rule} />;

export function PasswordField(props: FieldProps) {
  const t = useStrings().loginPage;
  const { ink3 } = useColors();
  // Each field keeps its own state, so a password is hidden again whenever its field is mounted
  // anew.
  const [shown, setShown] = useState(false);
  // The caller's props come first here. A `secureTextEntry`, `maxLength` or `after` among them is
  // therefore replaced.
  return (
    <Field
      {...props}
      secureTextEntry={!shown}
      maxLength={Limits.password}
      after={
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={shown ? t.hidePassword : t.showPassword}
          hitSlop={12}
          onPress={() => setShown(!shown)}
        >
          <MIcon name={shown ? 'visibilityOff' : 'visibility'} size={20} color={ink3} />
        </Pressable>
      }
    />
  );
}

interface CodeFieldProps extends FieldProps {
  value: string;
  onType: (code: string) => void;
  sending: boolean;
  /** Seconds until the user can ask for another code. */
  wait: number;
  onSend: () => void;
}

export function CodeField({ value, onType, sending, wait, onSend, ...props }: CodeFieldProps) {
  const s = useStyles();
  // These props are spread over the caller's and over `inputMode`, so the hook has the last word
  // on whatever it returns. Digits reach the caller through `onType`.
  const typed = useTypedDigits(value, sentCodeIn, onType);
  const t = useStrings().loginPage;
  const idle = !sending && wait === 0;
  // Sending goes before waiting. With `sending` false and `wait` at 42, the label is
  // `resendIn(42)` and the button is locked; at 0 it is `sendCode` and the button can be pressed.
  const label = sending ? t.sending : wait > 0 ? t.resendIn(wait) : t.sendCode;
  return (
    <Field
      {...props}
      placeholder={t.codePh}
      inputMode="numeric"
      {...typed}
      autoComplete="one-time-code"
      after={
        <>
          <Rule />
          <Pressable
            accessibilityRole="button"
            aria-disabled={!idle}
            disabled={!idle}
            hitSlop={10}
            onPress={onSend}
          >
            <Text style={[s.send, !idle && s.muted]}>{label}</Text>
            {/* All labels are there unseen, so that the button stays as wide as the widest one. */}
            {[t.sendCode, t.sending, t.resendIn(60)].map((text) => (
              <Text key={text} aria-hidden style={[s.send, s.unseen]}>
                {text}
              </Text>
            ))}
          </Pressable>
        </>
      }
    />
  );
}

/**
 * `unseen` takes away the height and the opacity of a label but not its width, which is what lets
 * the hidden labels hold the send button's width.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: { borderRadius: Radius.card, backgroundColor: c.surface, ...shadows.card },
  separated: { borderTopWidth: 1, borderTopColor: c.line },
  row: { paddingHorizontal: 18, paddingTop: 12, paddingBottom: 4 },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink3 },
  line: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 12,
    minHeight: 42,
  },
  // On an enlarged page, a code needs more room than the button beside it leaves.
  input: {
    flexGrow: 1,
    flexBasis: 80,
    minWidth: 0,
    minHeight: 42,
    padding: 0,
    fontFamily: Font.medium,
    fontSize: 17,
    color: c.ink,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  rule: { width: 1, height: 20, backgroundColor: c.line },
  send: {
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: c.accentText,
    textAlign: 'center',
  },
  muted: { color: c.ink3 },
  unseen: { height: 0, opacity: 0 },
}));
