/*
 * Draws books as a card of tappable rows, each with cover, title and, where `read_at` is set, the
 * day it was last read. Both sheets for logging use it for their lists and get the tapped book
 * back through `onPick`.
 */
import { Pressable, View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type BookChoice } from './book-choices';

interface ChoiceRowsProps {
  /**
   * Shown in the order given, with the ids as keys, so an id must not occur twice. An empty list
   * would still draw the card, which is why both callers check the length first.
   */
  books: BookChoice[];
  coverWidth: number;
  /**
   * Hands over the whole book, because the next step shows its title after the list is gone.
   */
  onPick: (book: BookChoice) => void;
}

/** Books to choose one from. */
export function ChoiceRows({ books, coverWidth, onPick }: ChoiceRowsProps) {
  const s = useStyles();
  const { logsPage, shortDate } = useStrings();
  // The dividing line belongs to the top of each row except the first, so three books get two
  // lines.
  return (
    <View style={s.card}>
      {books.map((book, at) => (
        <Pressable
          key={book.id}
          accessibilityRole="button"
          onPress={() => onPick(book)}
          style={({ pressed }) => [s.row, at > 0 && s.line, pressed && s.pressed]}
        >
          <CoverThumb uri={book.cover_url} title={book.title} width={coverWidth} radius={5} />
          <View style={s.texts}>
            <Text numberOfLines={1} style={s.title}>
              {book.title}
            </Text>
            {!!book.read_at && (
              <Text numberOfLines={1} style={s.sub}>
                {logsPage.backfillLastRead(shortDate(book.read_at))}
              </Text>
            )}
          </View>
        </Pressable>
      ))}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  card: { borderRadius: Radius.inner, overflow: 'hidden', backgroundColor: c.surface },
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 8,
    paddingHorizontal: 12,
  },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  pressed: { backgroundColor: c.surfaceAlt },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
}));
