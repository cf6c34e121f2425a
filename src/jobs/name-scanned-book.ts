import { attachCoverJobPhoto, saveCoverSample } from '@/api/book-photos';
import { adoptBook } from '@/api/scanning';
import { scopeGuard } from '@/lib/scope';
import { saveSharedBook } from '@/store/catalogue';
import { sync, syncFresh } from '@/sync';

import { watchAnalysis } from './analysis-watch';
import { unwatchIdentify, unwatchTitle } from './identify-watch';
import { type NamingPhoto } from './naming-photos';
import { dropLookupDraftsForIsbn, dropScanDraftsForBook } from './scan-drafts';
import { shrinkCoverShot } from './scan-pictures';

/** Where the user finds the book behind a barcode, or types its title. */
export function nameSearchRoute({ scanIsbn, q }: { scanIsbn: string; q?: string | null }): string {
  const search = q ? `&q=${encodeURIComponent(q)}` : '';
  return `/book-search?from=scan&scanIsbn=${encodeURIComponent(scanIsbn)}${search}`;
}

export interface BookNaming {
  scanIsbn: string;
  title: string;
  author: string | null;
  /** The search result that was picked; absent when the title was typed. */
  from?: { bookId?: string | null; publisher?: string | null; source?: string | null };
  photo?: NamingPhoto | null;
}

/** Gives a scanned barcode its book. */
export async function nameScannedBook({
  scanIsbn,
  title,
  author,
  from,
  photo,
}: BookNaming): Promise<{ localId: string; title: string }> {
  const guard = scopeGuard();
  const { book, status } = await guard(
    adoptBook({
      title,
      author,
      publisher: from?.publisher ?? null,
      book_id: from?.bookId ?? null,
      source: from?.source ?? 'manual',
      scan_isbn: scanIsbn,
      scan_only: true,
    }),
  );
  const localId = await guard(saveSharedBook(book));
  await dropScanDraftsForBook(localId);
  await dropLookupDraftsForIsbn(scanIsbn);
  await guard(unwatchIdentify(localId));
  await unwatchTitle({ isbn: scanIsbn });

  const named = book.title ?? title;
  if (status !== 'ready') void watchAnalysis(localId, named);
  if (photo) attachPhoto(book.id, photo).catch(() => undefined);
  void sync();
  return { localId, title: named };
}

/** Offers the photo to the service as the book's cover. A sync then brings the cover to this phone. */
async function attachPhoto(bookId: string, { jobId, uri }: NamingPhoto): Promise<void> {
  const guard = scopeGuard();
  const attached = jobId && (await guard(attachCoverJobPhoto(bookId, jobId).catch(() => null)));
  if (!(attached && attached.saved) && uri) {
    const image = await guard(shrinkCoverShot(uri));
    if (image) await guard(saveCoverSample(bookId, image, 'cover_shot'));
  }
  await syncFresh();
}
