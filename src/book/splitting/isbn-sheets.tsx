/*
 * Settles whether a book's ISBN belongs to a whole set or to one volume. Both components show a
 * sheet and handle its answer alike: an applied change is synced before the sheet closes, and the
 * notice then leads to the resulting book. A change that isn't applied yet leads back to the
 * present book.
 */
import { type SetChange } from '@/api/catalogue-sets';
import { notify } from '@/capsule';
import { removeBoxRegroup } from '@/jobs/box-regroups';
import { scopeGuard } from '@/lib/scope';
import { syncFresh } from '@/sync';

import { IsbnToVolumeSheet } from '../isbn/isbn-to-volume-sheet';
import { SetIsbnSheet } from '../isbn/set-isbn-sheet';
import { openLate, useBookPage, useSheet } from '../page/book-page';
import { openBook } from '../page/open-book';

const forgetBox = (bookId: string) => void removeBoxRegroup(bookId).catch(() => undefined);

/** The sheet to say that the book's ISBN is that of a whole set. */
export function SetIsbn() {
  const page = useBookPage();
  const { id, book, isbnSingle, scannedSingle, scannedIsbn, boxRegroup, sheets, t } = page;
  const { visible, close } = useSheet('setIsbn');
  // The sheet is of use only with an ISBN, from the book or from a scan, that counts as a single
  // one.
  if (!isbnSingle && !scannedSingle) return null;
  const done = async ({ status, set_id: setId }: SetChange, setTitle: string) => {
    forgetBox(id);
    // An applied change without a set id is handled as pending too, since there is no set to open.
    if (status !== 'applied' || !setId) {
      close();
      notify(t.setIsbn.donePending(book.title), { route: `/book/${id}`, detail: null });
      return;
    }
    // Waits for the sync, so that the new set can arrive before its page is opened below.
    await scopeGuard()(syncFresh());
    close();
    page.run(openLate(() => openBook(setId)));
    notify(t.setIsbn.doneApplied(setTitle), {
      tone: 'success',
      route: `/book/${setId}`,
      detail: null,
    });
  };
  // The book's own ISBN wins, and the scanned one fills in only if there is none. Discarding is
  // offered only while a box regroup is noted, and forgets just that.
  return (
    <SetIsbnSheet
      visible={visible}
      book={{ ...book, isbn: book.isbn ?? scannedIsbn }}
      onClose={() => close()}
      onDone={done}
      onShootBox={() => close(() => sheets.open('shots', { purpose: 'catalog', box: true }))}
      onDiscard={
        boxRegroup
          ? () => {
              close();
              forgetBox(id);
            }
          : undefined
      }
    />
  );
}

/** The sheet to say that the book's ISBN is that of one volume. */
export function IsbnToVolume() {
  const { id, book, isbnSingle, isbnSet, t } = useBookPage();
  const { visible, close } = useSheet('isbnToVolume');
  if (!isbnSingle && !isbnSet) return null;
  const done = async ({ status, volume_id: volumeId }: SetChange, volumeTitle: string) => {
    const isApplied = status === 'applied';
    if (isApplied) await scopeGuard()(syncFresh());
    close();
    const { volDoneApplied, volDonePending } = t.setIsbn;
    // For example, an applied change with volume id `v7` leads to `/book/v7`. A pending one, or
    // one without a volume id, leads to the present book.
    notify((isApplied ? volDoneApplied : volDonePending)(volumeTitle), {
      tone: isApplied ? 'success' : 'info',
      route: `/book/${(isApplied && volumeId) || id}`,
      detail: null,
    });
  };
  return (
    <IsbnToVolumeSheet
      visible={visible}
      book={book}
      split={isbnSet}
      onClose={() => close()}
      onDone={done}
    />
  );
}
