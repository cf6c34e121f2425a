/*
 * Shows up to two outside ratings of a book side by side, Douban's out of 10 and Goodreads' out of
 * 5, and renders nothing if there is neither. The Douban rating first has to pass a reader count
 * filter, while the Goodreads one is shown however few readers gave it.
 */
import { View } from 'react-native';

import { type BookInsight, type OutsideRating } from '@/lib/insight';
import { type UiStrings } from '@/strings';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

/** A rating by fewer readers than this says little. */
const ENOUGH = 50;

/**
 * A missing count is treated as exactly 50, so a rating with an unknown number of readers is kept,
 * while a count of 49 or 0 gives null.
 */
export const doubanRating = ({ ratings: { douban } }: BookInsight): OutsideRating | null =>
  douban && (douban.count ?? ENOUGH) >= ENOUGH ? douban : null;

/** What readers elsewhere gave the book. */
export function RatingsStrip({ insight, t }: { insight: BookInsight; t: UiStrings }) {
  const s = useStyles();
  const douban = doubanRating(insight);
  const { goodreads } = insight.ratings;
  const cells = [
    douban && { ...douban, scale: 10, name: t.doubanLabel },
    goodreads && { ...goodreads, scale: 5, name: 'Goodreads' },
  ].filter((cell) => !!cell);
  if (cells.length === 0) return null;
  // A lone rating gets the label on its left and moves to the right edge. Two ratings share the
  // width, with a line before the second.
  const isAlone = cells.length === 1;
  return (
    <View style={s.strip}>
      {isAlone && <Text style={s.label}>{t.ratingsLabel}</Text>}
      {cells.map(({ name, score, scale, count }, at) => (
        <View key={name} style={[s.cell, at > 0 && s.divided, isAlone && s.alone]}>
          <Text style={s.score}>
            {score}
            <Text style={s.scale}>{`/${scale}`}</Text>
          </Text>
          <Text style={s.source}>
            {name}
            {!!count && t.ratingCount(count)}
          </Text>
        </View>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  strip: { flexDirection: 'row', alignItems: 'center' },
  label: { flex: 1, fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink2 },
  cell: { flex: 1, gap: 1 },
  divided: { paddingLeft: 16, borderLeftWidth: 1, borderLeftColor: c.line },
  alone: { alignItems: 'flex-end' },
  score: { fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  scale: { fontFamily: Font.regular, fontSize: 12, lineHeight: 16, color: c.ink3 },
  source: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
