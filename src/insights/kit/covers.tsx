/*
 * Shows books as rows of covers that can be pressed. `CoverStrip` lays them out and reports the id
 * of a pressed book; `HandDownCard` puts a strip on a dark card with a title and folds a long
 * list. The choice and order of the books are up to the caller, and the card's only state is
 * whether it is open.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, Space, themedStyles } from '@/ui/theme';

import { type CoverBook } from '../figures/days';

interface CoverStripProps {
  books: CoverBook[];
  onPress: (bookId: string) => void;
  /**
   * Called with the book's place in `books`, not its id, so the captions have to follow the same
   * order.
   */
  caption?: (at: number) => string;
  width?: number;
}

export function CoverStrip({ books, onPress, caption, width = 44 }: CoverStripProps) {
  const s = useStyles();
  return (
    <View style={s.strip}>
      {books.map(({ book_id, title, cover_url }, at) => (
        <Pressable
          key={book_id}
          accessibilityRole="button"
          accessibilityLabel={[title, caption?.(at)].filter(Boolean).join(' ')}
          onPress={() => onPress(book_id)}
          style={s.book}
        >
          <CoverThumb uri={cover_url} title={title} width={width} radius={5} />
          {caption && <Text style={s.caption}>{caption(at)}</Text>}
        </Pressable>
      ))}
    </View>
  );
}

/**
 * Up to 5 books are shown as they are, without a toggle. With 6, the card starts with 5 and the
 * toggle brings in the last one.
 */
const FOLDED = 5;

interface HandDownCardProps {
  title: string;
  sub: string;
  books: CoverBook[];
  onPress: (bookId: string) => void;
  showAllLabel: string;
  collapseLabel: string;
}

/** Books that older children have read and that suit a younger one now. */
export function HandDownCard({
  title,
  sub,
  books,
  onPress,
  showAllLabel,
  collapseLabel,
}: HandDownCardProps) {
  const s = useStyles();
  // Kept in the card itself, so it is folded again whenever it is mounted anew.
  const [open, setOpen] = useState(false);
  return (
    <View style={s.feature}>
      <View style={s.texts}>
        <Text accessibilityRole="header" style={s.title}>
          {title}
        </Text>
        <Text style={s.sub}>{sub}</Text>
      </View>
      <CoverStrip books={open ? books : books.slice(0, FOLDED)} onPress={onPress} width={42} />
      {books.length > FOLDED && (
        <Pressable
          accessibilityRole="button"
          aria-expanded={open}
          hitSlop={10}
          onPress={() => setOpen(!open)}
          style={s.toggle}
        >
          <Text style={s.toggleText}>{open ? collapseLabel : showAllLabel}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * The card has a dark background of its own, so its title and subtitle use the `ON_DARK` colours
 * instead of the ink of the theme.
 */
const useStyles = themedStyles((c, shadows) => ({
  strip: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  book: { alignItems: 'center', gap: 4 },
  caption: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16, color: c.ink2 },
  feature: {
    gap: 14,
    padding: Space.cardPad,
    borderRadius: Radius.card,
    backgroundColor: c.feature,
    ...shadows.feature,
  },
  texts: { gap: 4 },
  title: { fontFamily: Font.bold, fontSize: 16, lineHeight: 23, color: ON_DARK.ink },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: ON_DARK.ink2 },
  toggle: { alignSelf: 'flex-start' },
  toggleText: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accent },
}));
