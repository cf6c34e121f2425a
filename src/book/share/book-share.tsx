import { useBookPage, useSheet } from '../page/book-page';
import { BookShareSheet } from './book-share-sheet';

export function BookShare() {
  const { book, parent, volumes, insight, logs, kids, access, uiLang } = useBookPage();
  const { visible, close } = useSheet('share');
  return (
    <BookShareSheet
      visible={visible}
      onClose={() => close()}
      book={book}
      parent={book.kind === 'volume' ? parent : null}
      volumeCount={volumes.length}
      insight={insight}
      // A guest's readings are nobody's.
      logs={access.isGuest ? [] : logs}
      kids={kids}
      uiLang={uiLang}
    />
  );
}
