import { lookupBook } from '@/api/scanning';
import { isUnidentified } from '@/lib/book-title';
import { scopeGuard } from '@/lib/scope';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { findBooksByScannedIsbn } from '@/store/scanned-books';
import { listAllVolumes } from '@/store/sets';

const EVERY_MS = 2000;
const LONGEST_MS = 20_000;

/** The volume whose number the link names, if the phone knows it; otherwise the book itself. */
async function volumeOr(book: Book, volume: string): Promise<string> {
  if (book.kind !== 'set' || !/^[1-9]\d*$/.test(volume)) return book.id;
  const volumes = await listAllVolumes(book.id).catch(() => []);
  const meant = volumes.find(({ volume_no }) => volume_no === Number(volume));
  return meant && !isUnidentified(meant) ? meant.id : book.id;
}

/**
 * Asks the service for the book. While the service is still finding out its name, which takes
 * seconds, there is nothing to show, so the phone asks again. It also does so once if the book is
 * unknown at first: the service may have asked Open Library again only now, as after an outage.
 */
async function fromService(isbn: string): Promise<Book | null> {
  const guard = scopeGuard();
  const since = Date.now();
  for (let isFirst = true; ; isFirst = false) {
    const { status, candidates, book = candidates?.[0] } = await guard(lookupBook(isbn));
    if (!book || (status === 'unknown' && !isFirst)) return null;
    const isNamed = status !== 'unknown' && status !== 'identifying';
    if (isNamed || Date.now() - since > LONGEST_MS) return getBook(await saveSharedBook(book));
    await guard(new Promise((resolve) => setTimeout(resolve, EVERY_MS)));
  }
}

/**
 * The id of the book that a link or a typed ISBN names; null when neither the phone nor the service
 * knows it.
 */
export async function findLinkedBook(isbn: string, volume = ''): Promise<string | null> {
  const known = await findBooksByScannedIsbn(isbn);
  // A link to a volume names the ISBN of its set, which other volumes at home may carry, too.
  const atHome = volume ? undefined : known.find((book) => book.on_shelf);
  const local = atHome ?? known.find((book) => book.isbn === isbn);
  if (local && !isUnidentified(local)) return volumeOr(local, volume);
  try {
    const book = await fromService(isbn);
    return book && (await volumeOr(book, volume));
  } catch (error) {
    // If the service can't be reached, the phone shows the little that it knows of the book.
    if (local) return volumeOr(local, volume);
    throw error;
  }
}
