import { bookPreview, bookVolumes } from '@/api/books';
import { isRecent } from '@/lib/is-recent';
import { onLocalScopeWiped, scopeGuard } from '@/lib/scope';
import { setBody } from '@/shelf/asks/set-ask';
import { getBook } from '@/store/books';
import { saveSharedBookIfNewer, saveSharedBooks } from '@/store/catalogue';
import { noteSetMembers } from '@/store/set-members';
import { getBookKind } from '@/store/shelf';
import { tellRenamedBooks } from '@/sync';

import { shareRuns } from './share-runs';

/** The sync keeps books on the shelf up to date. Others are looked up again after this time. */
const FRESH_MS = 30_000;

const lookedUp = new Map<string, number>();
onLocalScopeWiped(() => lookedUp.clear());

async function refreshUnsynced(bookId: string, isKnown: boolean): Promise<void> {
  const last = lookedUp.get(bookId) ?? 0;
  if (isKnown && isRecent(last, FRESH_MS)) return;
  lookedUp.set(bookId, Date.now());
  const guard = scopeGuard();
  const { book } = await guard(bookPreview(bookId));
  await guard(saveSharedBookIfNewer(book));
  // The service answers with another id if the book has become another one, as a scanned barcode
  // does when it gets its name. Notices and open pages have to follow.
  if (!isKnown && book.id !== bookId) tellRenamedBooks([{ from: bookId, to: book.id }]);
}

/**
 * Saves a set's volumes. If the set is on the shelf, each sync updates the volumes that the phone
 * knows, so only the others are saved here.
 */
async function pullVolumes(setId: string, onShelf: boolean): Promise<void> {
  const guard = scopeGuard();
  const { volumes = [] } = await guard(bookVolumes(setId));
  const known = await guard(Promise.all(volumes.map(({ id }) => onShelf && getBook(id))));
  const unknown = volumes.filter((_, at) => !known[at]);
  if (unknown.length > 0) await guard(saveSharedBooks(unknown));
  await guard(noteSetMembers(setId, volumes));
}

/**
 * Brings from the service what the phone lacks for the page of a book. Fails only when the page has
 * nothing to show without it.
 */
export const fetchBook = shareRuns(async (bookId) => {
  const before = await getBookKind(bookId);
  const onShelf = before?.on_shelf === 1;
  if (!onShelf) {
    await refreshUnsynced(bookId, !!before).catch((error) => {
      if (!before) throw error;
    });
  }
  const book = await getBookKind(bookId);
  if (!book) return;
  const { kind, parent_id: parentId } = book;
  await Promise.allSettled([
    kind === 'set' && pullVolumes(bookId, onShelf),
    kind === 'volume' && parentId && setBody(parentId),
  ]);
});
