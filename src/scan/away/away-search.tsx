/*
 * Lets the user type to find a book at home when neither its barcode nor its cover helps. The
 * shelf is loaded as a whole and filtered in memory on each render. A tap only remembers the book
 * and closes the sheet; the book reaches the parent after the sheet has closed, so a banner or
 * another sheet that follows doesn't compete with this one.
 */
import { useRef, useState } from 'react';
import { Pressable, View } from 'react-native';

import { matchesBook, searchTokens } from '@/lib/search-tokens';
import { useLoad } from '@/lib/use-load';
import { useOnOpen } from '@/lib/use-on-open';
import { listShelfBooks, type ShelfBook } from '@/store/shelf-books';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { SearchBox } from '@/ui/search-box';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { SheetHead } from '../sheets/sheet-head';

/**
 * With 80 matches the first 30 in shelf order are drawn, and a longer query has to narrow down the
 * rest.
 */
const MOST_FOUND = 30;

interface AwaySearchProps {
  /**
   * Owned by the parent, which must set it to false in `onClose`; otherwise the sheet never closes
   * and `onPick` isn't called.
   */
  visible: boolean;
  onClose: () => void;
  /** Called once the sheet is gone. */
  onPick: (book: ShelfBook) => void;
}

/** Finds a book on the shelf by its title. */
export function AwaySearch({ visible, onClose, onPick }: AwaySearchProps) {
  const { awayBatch: t } = useStrings();
  const s = useStyles();
  const [query, setQuery] = useState('');
  const shelf = useLoad(listShelfBooks);
  // The component stays mounted between openings. Without this, the old query would still be
  // there, and the list would still offer books that were taken off since.
  useOnOpen(visible, () => {
    setQuery('');
    shelf.reload();
  });
  // A ref, because the choice has to survive until the sheet has closed and changes nothing that
  // is drawn.
  const picked = useRef<ShelfBook | null>(null);
  const tokens = searchTokens(query);
  // An empty query finds nothing instead of listing the whole shelf. Until the shelf has loaded it
  // counts as empty.
  const found =
    tokens.length === 0
      ? []
      : (shelf.data ?? []).filter((book) => matchesBook(tokens, book)).slice(0, MOST_FOUND);
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={() => {
        const book = picked.current;
        // Cleared before the call, so that closing the sheet next time without a choice doesn't
        // pick the same book again.
        picked.current = null;
        if (book) onPick(book);
      }}
      avoidKeyboard
      takesFocus
      scroll
    >
      <SheetHead title={t.searchTitle} />
      <SearchBox autoFocus hint={t.searchPh} clears value={query} onChangeText={setQuery} />
      <View style={s.rows}>
        {found.map((book) => (
          <Pressable
            key={book.id}
            accessibilityRole="button"
            onPress={() => {
              // Has to be stored before closing, as onClosed reads it. Closing in another way
              // leaves it null, and nothing is picked.
              picked.current = book;
              onClose();
            }}
            style={({ pressed }) => [s.row, pressed && s.pressed]}
          >
            <CoverThumb uri={book.cover_url} title={book.title} width={34} radius={4} />
            <View style={s.texts}>
              <Text numberOfLines={1} style={s.title}>
                {book.title}
              </Text>
              {!!book.author && (
                <Text numberOfLines={1} style={s.author}>
                  {book.author}
                </Text>
              )}
            </View>
          </Pressable>
        ))}
        {tokens.length > 0 && found.length === 0 && <Text style={s.none}>{t.searchEmpty}</Text>}
      </View>
    </BottomSheet>
  );
}

/**
 * The least height of `rows` keeps the sheet from shrinking to the search box while there are no
 * results.
 */
const useStyles = themedStyles((c) => ({
  rows: { minHeight: 180, paddingTop: 8 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 8,
    borderBottomWidth: 1,
    borderBottomColor: c.line,
  },
  pressed: { opacity: 0.6 },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 20, color: c.ink },
  author: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  none: {
    paddingVertical: 24,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink3,
    textAlign: 'center',
  },
}));
