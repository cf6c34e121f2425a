import { useBookPage, useSheet } from '../page/book-page';
import { allVolumesOf } from '../page/load-book';
import { BookShareSheet } from './book-share-sheet';

export function BookShare() {
  const page = useBookPage();
  const { book, parent, insight, logs, kids, access, uiLang } = page;
  const { visible, close } = useSheet('share');
  return (
    <BookShareSheet
      visible={visible}
      onClose={() => close()}
      book={book}
      parent={book.kind === 'volume' ? parent : null}
      volumeCount={allVolumesOf(page).length}
      insight={insight}
      // A guest's readings are nobody's.
      logs={access.isGuest ? [] : logs}
      kids={kids}
      uiLang={uiLang}
    />
  );
}
