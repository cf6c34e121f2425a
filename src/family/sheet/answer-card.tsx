/*
 * Draws a question with a title, some lines, an optional warning and two buttons. It doesn't wait
 * for the outcome of an answer: the parent reports that through `busy`, and takes the card away
 * when the question is settled.
 */
import { Pressable, View } from 'react-native';

import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

interface AnswerCardProps {
  title: string;
  /**
   * Each line is also its own React key, so the lines of one card must differ from each other.
   */
  lines: string[];
  /** What the user should know before answering. */
  warning?: string | null;
  yes: string;
  no: string;
  /**
   * Disables both buttons, so that no second answer can be given meanwhile. Only the yes button
   * fades.
   */
  busy: boolean;
  onYes: () => void;
  onNo: () => void;
}

/** A question from another family, to be answered with yes or no. */
export function AnswerCard(props: AnswerCardProps) {
  // A `warning` that is null, missing or empty draws nothing. The `!!` at its use matters: a bare
  // empty string would otherwise land in the `View`, and React Native allows text only inside
  // `Text`.
  const { title, lines, warning, yes, no, busy, onYes, onNo } = props;
  const s = useStyles();
  return (
    <View style={s.card}>
      <Text style={s.title}>{title}</Text>
      {lines.map((line) => (
        <Text key={line} style={s.line}>
          {line}
        </Text>
      ))}
      {!!warning && <Text style={s.warning}>{warning}</Text>}
      <View style={s.buttons}>
        <Pressable accessibilityRole="button" disabled={busy} onPress={onNo} style={s.button}>
          <Text style={s.label}>{no}</Text>
        </Pressable>
        <Pressable
          accessibilityRole="button"
          disabled={busy}
          onPress={onYes}
          style={[s.button, s.yes, busy && s.busy]}
        >
          <Text style={[s.label, s.yesLabel]}>{yes}</Text>
        </Pressable>
      </View>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  card: {
    gap: 5,
    marginTop: 12,
    padding: 16,
    borderRadius: Radius.card,
    borderWidth: 1,
    borderColor: c.accent,
    backgroundColor: c.surface,
  },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 22, color: c.ink },
  line: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  warning: { fontFamily: Font.medium, fontSize: 13, lineHeight: 19, color: c.accentText },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 10 },
  button: {
    flex: 1,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  yes: { backgroundColor: c.accent },
  busy: { opacity: 0.5 },
  label: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.tintInk },
  yesLabel: { color: c.onAccent },
}));
