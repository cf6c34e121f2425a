import { router } from 'expo-router';

import { isGrownUp } from '@/api/access';
import { coverUri } from '@/api/covers';
import { addPendingPickDraft, listScanDrafts } from '@/jobs/scan-drafts';
import { submitReport } from '@/jobs/report-outbox';
import { listReadingLogIdsForBook, listWrittenAtHome } from '@/store/move-records';

import { uploadCoverFrom } from '../cover/cover-actions';
import { type LivePage, useBookPage, useSheet } from '../page/book-page';
import { photographPages } from '../page-shots/photograph-pages';
import { askToSplit } from '../splitting/split-asks';
import { type BookValues } from './correction-form';
import { ReportModal } from './report-modal';

/**
 * Makes a pick draft, which asks which book this really is. The draft remembers what the family has
 * written about the wrong book, to move it to the right one later. Returns the draft's id, or null
 * if there is nothing to move.
 */
async function askForRightBook({ id, onShelf }: LivePage, isbn: string): Promise<string | null> {
  const drafts = await listScanDrafts();
  const asked = drafts.find(({ kind, bookId }) => kind === 'pick' && bookId === id);
  // The scan has asked already. Its draft knows what the scan wrote, and whether the book was on
  // the shelf before.
  if (asked) return asked.id;
  const logIds = await (onShelf ? listWrittenAtHome(id) : listReadingLogIdsForBook(id));
  if (!onShelf && logIds.length === 0) return null;
  return addPendingPickDraft({ holderId: id, isbn, logIds, shelfWasNew: onShelf });
}

/** The barcode has led to the wrong book: lets the user photograph the cover of the right one. */
async function scanRightBook(page: LivePage): Promise<void> {
  const { id, scannedIsbn: isbn } = page;
  if (!isbn) return;
  const draftId = await askForRightBook(page, isbn);
  if (!page.isOpen()) return;
  router.push({
    pathname: '/scan',
    params: {
      mode: draftId ? 'inventory' : 'read',
      notThis: id,
      isbn,
      shoot: 'cover',
      ...(draftId && { pickDraft: draftId }),
    },
  });
}

/** Reports about the page's book. */
export function BookReport() {
  const page = useBookPage();
  const { id, book, access, unidentified, analyzing, readingPages, scannedIsbn } = page;
  const { readsPhotos, run, t } = page;
  const { visible, need: begins, close } = useSheet('report');
  const { pageEvidence: says } = t;
  const current: BookValues = {
    title: unidentified ? null : book.title,
    author: book.author,
    publisher: book.publisher,
    language_of_text: book.insight?.language_of_text ?? null,
    pages: book.pages,
    price: book.price,
    pubdate: book.pubdate,
    producer: book.producer,
    translator: book.translator,
  };
  const pagesLabel = () => {
    if (readingPages) return says.task(1);
    if (analyzing) return says.analyzingEntry;
    if (page.pageDraftCount > 0) return says.retryEntry(page.pageDraftCount);
    return page.pagesShotBefore ? says.entryAgain : says.entry;
  };
  return (
    <ReportModal
      visible={visible}
      begins={begins}
      current={current}
      hasIsbn={!!scannedIsbn}
      isSet={book.kind === 'set'}
      pageEvidence={
        page.canPageEvidence
          ? {
              label: pagesLabel(),
              disabled: readingPages || analyzing,
              onPress: () => run(photographPages),
            }
          : undefined
      }
      sharedCover={
        page.canReportCover && !page.coverUploading
          ? {
              uri: coverUri(book.cover_url, 'thumb'),
              onPhoto: (from, note) => run(uploadCoverFrom, from, { note }),
            }
          : undefined
      }
      evaluates={page.evaluates}
      readsPhotos={readsPhotos}
      onScanNotThis={
        readsPhotos && scannedIsbn && isGrownUp(access) ? () => run(scanRightBook) : undefined
      }
      onLooksLikeSet={page.isbnSingle || page.scannedSingle ? () => run(askToSplit) : undefined}
      onCancel={() => close()}
      onSend={(report) => {
        close();
        void submitReport(id, book.title, report);
      }}
    />
  );
}
