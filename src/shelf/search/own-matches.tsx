/*
 * Filters the family's books and partly owned sets by the search words and lists the first few,
 * each leading to its page. The heading counts all matches, also those beyond the list. Nothing is
 * remembered between renders, so the result follows the query and the lists passed in.
 */
import { openRoute } from '@/ui/open-route';
import { Pressable, View } from 'react-native';

import { matchesBook, searchTokens } from '@/lib/search-tokens';
import { type ShelfBook } from '@/store/shelf-books';
import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * Limits the cards, not the count: with 12 matches the heading gets 12 and five cards follow.
 */
const MOST_SHOWN = 5;

function shelfMatches(books: ShelfBook[], query: string): ShelfBook[] {
  const tokens = searchTokens(query);
  // A query can be non-empty and still yield no tokens. It then matches nothing, without
  // `matchesBook` having to decide about an empty list.
  if (tokens.length === 0) return [];
  return books.filter((book) => matchesBook(tokens, book));
}

interface OwnMatchesProps {
  books: ShelfBook[];
  /** Sets of which the family has only some books. */
  partialSets: ShelfBook[];
  query: string;
}

/** The family's own books that match the search. */
export function OwnMatches({ books, partialSets, query }: OwnMatchesProps) {
  const { webSearch: t } = useStrings();
  const s = useStyles();
  // Sets come first and so take the limited places before single books. Spreading and filtering
  // keep the same objects, which lets `includes` below recognize a set by identity. If the books
  // were copied here, sets would get the badge for owned books too.
  const matches = shelfMatches([...partialSets, ...books], query);
  // Also appears while the parent's lists are still loading, as they are empty until then.
  if (matches.length === 0) return <Text style={s.none}>{t.emptyShelf}</Text>;
  return (
    <View style={s.section}>
      <Text accessibilityRole="header" style={s.label}>
        {t.myShelf(matches.length)}
      </Text>
      {matches.slice(0, MOST_SHOWN).map((book) => (
        <Pressable
          key={book.id}
          accessibilityRole="button"
          onPress={() => openRoute(`/book/${book.id}`)}
          style={s.card}
        >
          <CoverThumb uri={book.cover_url} title={book.title} width={44} radius={6} />
          <View style={s.texts}>
            <Text numberOfLines={1} style={s.title}>
              {book.title}
            </Text>
            <Text numberOfLines={1} style={s.author}>
              {book.author || t.authorPending}
            </Text>
          </View>
          {!partialSets.includes(book) && <Text style={s.badge}>{t.haveBadge}</Text>}
        </Pressable>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  none: { fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink3 },
  section: { gap: 10 },
  label: { fontFamily: Font.semibold, fontSize: 13, color: c.ink2 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    paddingHorizontal: 14,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  texts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 20, color: c.ink },
  author: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink2 },
  badge: { fontFamily: Font.semibold, fontSize: 12, color: c.ink3 },
}));
