/*
 * Feeds the page's data to `BookShareSheet` and ties it to the sheet named `share`. Only a volume
 * passes its parent on, and an empty list of readings leaves the card without a reader.
 */
import { useBookPage, useSheet } from '../page/book-page';
import { BookShareSheet } from './book-share-sheet';

export function BookShare() {
  const { book, parent, allVolumes, insight, logs, kids, access, uiLang } = useBookPage();
  const { visible, close } = useSheet('share');
  return (
    <BookShareSheet
      visible={visible}
      onClose={() => close()}
      book={book}
      parent={book.kind === 'volume' ? parent : null}
      volumeCount={allVolumes.length}
      insight={insight}
      // A guest sees sample data, whose readings don't belong on a card.
      logs={access.isGuest ? [] : logs}
      kids={kids}
      uiLang={uiLang}
    />
  );
}
