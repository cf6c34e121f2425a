/*
 * Shows the books as a card that folds out: its head gives their number and the lists they came
 * from, and a press on it shows or hides the covers. Only the folding is kept here; the books come
 * from the caller, which also receives the id of a pressed cover.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { type ReadBeforeBook } from '@/store/read-books';
import { CoverThumb } from '@/ui/cover-thumb';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface ReadBeforeCardProps {
  books: ReadBeforeBook[];
  onOpenBook: (bookId: string) => void;
}

/** Books that the family had read before it used this app. Nobody knows when. */
export function ReadBeforeCard({ books, onOpenBook }: ReadBeforeCardProps) {
  const s = useStyles();
  const c = useColors();
  const { logsPage: t, importPage, analytics } = useStrings();
  const [expanded, setExpanded] = useState(false);
  // Made unique by displayed name, not by source, so two sources with the same name appear once.
  // Three books from lists A, B and B give the names A and B, while the title still counts three.
  const lists = [...new Set(books.map(({ source }) => importPage.sourceName(source)))];
  // The covers are mounted only while the card is unfolded. They are drawn all at once, however
  // many there are, since the card as a whole sits in the list's footer.
  return (
    <View style={s.card}>
      <Pressable
        accessibilityRole="button"
        aria-expanded={expanded}
        onPress={() => setExpanded(!expanded)}
        style={s.head}
      >
        <View style={s.texts}>
          <Text style={s.title}>{t.readBeforeTitle(books.length)}</Text>
          <Text style={s.sub}>{t.readBeforeSub(analytics.joinNames(lists))}</Text>
        </View>
        <MIcon name={expanded ? 'expandLess' : 'expandMore'} size={22} color={c.ink3} />
      </Pressable>
      {expanded && (
        <View style={s.covers}>
          {books.map((book) => (
            <Pressable
              key={book.id}
              accessibilityRole="button"
              accessibilityLabel={book.title}
              onPress={() => onOpenBook(book.id)}
            >
              <CoverThumb uri={book.cover_url} title={book.title} width={52} radius={5} />
            </Pressable>
          ))}
        </View>
      )}
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  card: {
    marginTop: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 16 },
  texts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  covers: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, padding: 16, paddingTop: 0 },
}));
