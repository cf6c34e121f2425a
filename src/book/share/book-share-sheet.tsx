/*
 * Turns a book's readings into the sheet that previews and shares its card. `readerOf` picks whom
 * the card speaks of, the share preferences decide how much of that child is shown, and the count
 * is chosen to match the result. The switch for readings is kept here and passes null as the
 * reader when it is off, so `BookCard` falls back to its neutral heading.
 */
import { useState } from 'react';

import { logShareEvent } from '@/api/books';
import { formatAge } from '@/api/current-child';
import { useBookShareUrl } from '@/ui/share/book-share-url';
import { useSharePrefs } from '@/ui/share/share-prefs';
import { ShareToggles } from '@/ui/share/share-toggles';
import { shownWho } from '@/ui/share/share-who';
import { type BookInsight } from '@/lib/insight';
import { useOnOpen } from '@/lib/use-on-open';
import { type Book } from '@/store/books';
import { type Child } from '@/store/children';
import { strings } from '@/strings';
import { ShareSheet, useShareCardWidth } from '@/ui/share-sheet';

import { BookCard } from './book-card';

interface BookShareSheetProps {
  visible: boolean;
  onClose: () => void;
  book: Book;
  /** The set of a volume. */
  parent: Book | null;
  volumeCount: number;
  insight: BookInsight | null;
  /**
   * One entry for each reading; `child_id` is null when no child was noted.
   */
  logs: { child_id: string | null }[];
  kids: readonly Child[];
  uiLang: string;
}

/** The child that has read the book most, or the family as a whole. */
export function readerOf(logs: BookShareSheetProps['logs'], kids: readonly Child[]) {
  // Without readings there is no reader, and the sheet shows no toggles either.
  if (logs.length === 0) return null;
  const counts = new Map<string, number>();
  // Readings without a child count for nobody here, but still belong to the family's total.
  for (const { child_id: id } of logs) if (id) counts.set(id, (counts.get(id) ?? 0) + 1);
  // The sort is stable, so of two children with equal counts the one who comes first in the logs
  // wins. If no reading names a child, `top` is undefined.
  const [top] = [...counts].sort(([, a], [, b]) => b - a);
  const kid = kids.find(({ id }) => id === top?.[0]) ?? null;
  // For logs of a, b, b and null, this gives b with 2. If b isn't among `kids`, it gives no child
  // and the total of 4.
  return { kid, count: kid ? top![1] : logs.length };
}

/** Shares a book as a picture, with or without who has read it. */
export function BookShareSheet(props: BookShareSheetProps) {
  const { visible, onClose, book, parent, volumeCount, insight, logs, kids, uiLang } = props;
  const t = strings(uiLang);
  const width = useShareCardWidth();
  const { prefs, toggle } = useSharePrefs(visible);
  const url = useBookShareUrl(book, parent, visible, uiLang);
  const [withReading, setWithReading] = useState(true);
  // Each opening starts with the readings shown, whatever was chosen the last time.
  useOnOpen(visible, () => setWithReading(true));
  const reader = readerOf(logs, kids);
  const kid = reader?.kid;
  const child = {
    name: kid?.name ?? null,
    avatar: kid?.avatar_url ?? null,
    age: kid ? formatAge(kid.birthday, uiLang) : null,
  };
  // The text is built from what the preferences let through, so it can be empty even if the child
  // is known.
  const who = shownWho(uiLang, child, prefs);
  // Without a name or an age, the card speaks of the whole family, and so counts all readings.
  const count = reader && who.text ? reader.count : logs.length;
  return (
    <ShareSheet
      visible={visible}
      onClose={onClose}
      uiLang={uiLang}
      title={t.bookShare.title}
      onShared={() => logShareEvent(book.id)}
      toggles={
        reader && (
          <ShareToggles
            prefs={prefs}
            toggle={toggle}
            hasChild={!!kid}
            hasBirthday={!!kid?.birthday}
            hasCovers={false}
            hasWho={!!kid}
            extra={{
              label: t.bookShare.withFamily,
              sub: t.bookShare.readTimes(count),
              value: withReading,
              onChange: setWithReading,
            }}
            uiLang={uiLang}
          />
        )
      }
    >
      <BookCard
        book={book}
        parent={parent}
        volumeCount={volumeCount}
        insight={insight}
        reader={reader && withReading ? { ...who, count } : null}
        url={url}
        width={width}
        uiLang={uiLang}
      />
    </ShareSheet>
  );
}
