/*
 * Lays out one contribution as a card: a picture, a title with its status, and up to three lines
 * of text below. The choice of words, tone and route is left to the helpers of `./rows`, and the
 * card keeps no state. What varies here is the look, which depends on whether there is a book and
 * whether the contribution is over.
 */
import { type Href, router } from 'expo-router';
import { View } from 'react-native';

import { unbroken } from '@/lib/unbroken';
import { CoverThumb } from '@/ui/cover-thumb';
import { MaybeButton } from '@/ui/maybe-button';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { StatusChip } from '../status-chip';
import {
  type ContributionRow,
  isAboutList,
  kindTitle,
  noteOf,
  routeOf,
  subLine,
  toneOf,
} from './rows';

/**
 * Shared by the cover and the tile that replaces it, so the texts of all cards start at the same
 * distance from the edge.
 */
const PICTURE = 44;

/** One thing that the user gave, and what became of it. */
export function ContributionCard({ row }: { row: ContributionRow }) {
  const s = useStyles();
  const { ink3 } = useColors();
  const t = useStrings();
  const { item } = row;
  const { book, status, reach } = item;
  // Either outcome fades the cover and greys the title; the tile of a contribution without a book
  // stays as it is.
  const isOver = status === 'rejected' || status === 'reverted';
  // Without a route the button gets no `onPress`, so the card leads nowhere.
  const route = routeOf(item);
  // Tested with `!!` below, since a bare empty string inside a `View` is an error in React Native.
  // `reach > 0` likewise keeps a bare 0 out.
  const note = noteOf(t, item);
  // Without a book the kind serves as the title. A status that the strings don't know is shown as
  // the service sent it.
  return (
    <MaybeButton
      onPress={route ? () => router.push(route as Href) : undefined}
      style={({ pressed }) => [s.card, pressed && s.pressed]}
    >
      {book ? (
        <View style={isOver && s.faded}>
          <CoverThumb uri={book.cover_url} title={book.title} width={PICTURE} radius={6} />
        </View>
      ) : (
        <View style={s.tile}>
          <MIcon name={isAboutList(item) ? 'flag' : 'chatBubble'} size={20} color={ink3} />
        </View>
      )}
      <View style={s.texts}>
        <View style={s.head}>
          <Text numberOfLines={1} style={[s.title, isOver && s.over]}>
            {book?.title ?? kindTitle(t, item.kind)}
          </Text>
          <StatusChip tone={toneOf(status)} label={t.contrib.status[status] ?? status} />
        </View>
        <Text style={s.sub}>{unbroken(subLine(t, row))}</Text>
        {reach > 0 && <Text style={s.reach}>{t.contrib.itemReach(reach)}</Text>}
        {!!note && <Text style={s.sub}>{note}</Text>}
      </View>
    </MaybeButton>
  );
}

/**
 * `over` is listed after `title` where both apply, so it replaces the colour and leaves the font
 * alone.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    flexDirection: 'row',
    gap: 12,
    padding: 13,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  pressed: { opacity: 0.7 },
  faded: { opacity: 0.55 },
  tile: {
    width: PICTURE,
    height: PICTURE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: c.chipSoft,
  },
  texts: { flex: 1, gap: 3 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  over: { color: c.ink2 },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  reach: { fontFamily: Font.medium, fontSize: 12, lineHeight: 18, color: c.accentText },
}));
