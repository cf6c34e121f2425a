import { lookupBook } from '@/api/scanning';
import { isUnidentified } from '@/lib/book-title';
import { scopeGuard } from '@/lib/scope';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { findBookByIsbn } from '@/store/scanned-books';
import { listAllVolumes } from '@/store/sets';

/** The volume that a link means, where the phone has it; else the set itself. */
async function volumeOr(book: Book, volume: string): Promise<string> {
  if (book.kind !== 'set' || !/^[1-9]\d*$/.test(volume)) return book.id;
  const volumes = await listAllVolumes(book.id).catch(() => []);
  const meant = volumes.find(({ volume_no }) => volume_no === Number(volume));
  return meant && !isUnidentified(meant) ? meant.id : book.id;
}

async function fromService(isbn: string): Promise<Book | null> {
  const { status, book } = await scopeGuard()(lookupBook(isbn));
  if (!book || status === 'unknown') return null;
  return getBook(await saveSharedBook(book));
}

/** The id of the book that a link names; null when nobody knows it. */
export async function findLinkedBook(isbn: string, volume = ''): Promise<string | null> {
  const local = await findBookByIsbn(isbn);
  if (local && !isUnidentified(local)) return volumeOr(local, volume);
  try {
    const book = await fromService(isbn);
    return book && (await volumeOr(book, volume));
  } catch (error) {
    // Without the service, the book stands as far as this phone knows it.
    if (local) return volumeOr(local, volume);
    throw error;
  }
}
