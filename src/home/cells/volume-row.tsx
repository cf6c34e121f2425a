/*
 * Draws one volume of a set as a compact row: its number, cover, title and how often it has been
 * read. The whole row is a single button that hands the book's id to `onPress`. Unlike the list's
 * main rows it shows no evaluation status.
 */
import { memo } from 'react';
import { Pressable } from 'react-native';

import { shownTitle } from '@/strings/shown-title';
import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type ShelfEntry } from '../facts/fold';
import { isPending } from './status';

interface VolumeRowProps {
  book: ShelfEntry;
  /**
   * Zero is a valid count and gets the accent colour instead of the faint one.
   */
  reads: number;
  scanShot?: string;
  onPress: (id: string) => void;
}

/** A book under its open set. */
export const VolumeRow = memo(function VolumeRow({
  book,
  reads,
  scanShot,
  onPress,
}: VolumeRowProps) {
  const t = useStrings();
  const s = useStyles();
  // The cover is the book's own `cover_url`; `coverOf` isn't needed, since it lends covers only to
  // sets. `s.unread` stands after `s.reads` because the later style wins.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${shownTitle(book, t)}, ${t.shelfView.readCount(reads)}`}
      onPress={() => onPress(book.id)}
      style={s.row}
    >
      <Text style={s.number}>{book.volume_no}</Text>
      <CoverThumb
        uri={book.cover_url}
        title={book.title}
        width={30}
        radius={4}
        pending={isPending(book)}
        scanShot={scanShot}
      />
      <Text numberOfLines={1} style={s.title}>
        {book.title}
      </Text>
      <Text style={[s.reads, reads === 0 && s.unread]}>{t.shelfView.readCount(reads)}</Text>
    </Pressable>
  );
});

/**
 * The number has a fixed width, is aligned right and uses digits of equal width, so the covers and
 * titles of neighbouring rows line up.
 */
const useStyles = themedStyles((c) => ({
  row: {
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 6,
    paddingRight: 12,
    borderLeftWidth: 2,
    borderLeftColor: c.accent,
    backgroundColor: c.tintSoft,
  },
  number: {
    width: 18,
    textAlign: 'right',
    fontFamily: Font.medium,
    fontSize: 12,
    color: c.ink3,
    fontVariant: ['tabular-nums'],
  },
  title: { flex: 1, fontFamily: Font.medium, fontSize: 13, color: c.ink },
  reads: { fontFamily: Font.regular, fontSize: 12, color: c.ink3 },
  unread: { color: c.accentText },
}));
