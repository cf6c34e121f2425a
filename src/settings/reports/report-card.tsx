/*
 * Draws one report as a card: a top row with glyph, headline and status chip, then the text lines,
 * the meta line and, when there is one, the answer in a tinted box. All texts except the label
 * above the answer come ready-made in `entry`, so the card loads nothing and keeps no state.
 */
import { type Href, router } from 'expo-router';
import { View } from 'react-native';

import { MaybeButton } from '@/ui/maybe-button';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { StatusChip } from '@/milestones/status-chip';
import { type ReportEntry } from './entries';

export function ReportCard({ entry }: { entry: ReportEntry }) {
  const s = useStyles();
  const { ink3, accentText } = useColors();
  const { reportsPage: t } = useStrings();
  // Without a `bookId` the card gets no press handler. With one, `encodeURIComponent` keeps the id
  // a single path segment: `a/b` becomes `/book/a%2Fb`. Each line's text is also its React key, so
  // the lines of one entry have to differ.
  const { chip, glyph, head, lines, meta, reply, bookId } = entry;
  return (
    <MaybeButton
      onPress={
        bookId ? () => router.push(`/book/${encodeURIComponent(bookId)}` as Href) : undefined
      }
      style={({ pressed }) => [s.card, pressed && s.pressed]}
    >
      <View style={s.row}>
        <MIcon name={glyph} size={16} color={ink3} />
        <Text numberOfLines={1} style={s.head}>
          {head}
        </Text>
        <StatusChip {...chip} />
      </View>
      {lines.map((line) => (
        <Text key={line} style={s.line}>
          {line}
        </Text>
      ))}
      <Text style={s.meta}>{meta}</Text>
      {reply && (
        <View style={s.reply}>
          <View style={s.row}>
            <MIcon name="supportAgent" size={16} color={accentText} />
            <Text style={s.replyHead}>{t.feedbackReplyLabel}</Text>
            <Text style={s.meta}>{reply.day}</Text>
          </View>
          <Text style={s.line}>{reply.text}</Text>
        </View>
      )}
    </MaybeButton>
  );
}

/**
 * `head` and `replyHead` have `flex: 1`, which pushes the status chip and the reply's day to the
 * right edge.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    gap: 8,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  pressed: { opacity: 0.7 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 7 },
  head: { flex: 1, fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink2 },
  line: { fontFamily: Font.regular, fontSize: 15, lineHeight: 23, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  reply: {
    gap: 6,
    marginTop: 4,
    padding: 13,
    borderRadius: Radius.inner,
    backgroundColor: c.tintSoft,
  },
  replyHead: {
    flex: 1,
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.accentText,
  },
}));
