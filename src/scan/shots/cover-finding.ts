import { type CoverJobResult } from '@/api/scanning';
import { type CoverJobOutcome } from '@/jobs/cover-task';
import { latestBook } from '@/jobs/latest-book';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { currentStrings } from '@/strings';

import { type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';

/** A book that the service has recognised by its cover. */
export interface FoundBook {
  /** Its id at the service. On this phone, a book that still waits to be sent has another one. */
  bookId: string;
  book: Book;
  confidence: string | null;
  proposal: CoverJobResult['proposal'];
}

export type CoverFinding =
  | { kind: 'failed'; error: string }
  /** The photo may show any of several books. */
  | { kind: 'choose'; choice: Pick<ScanShot, 'candidates' | 'extracted' | 'createTitle'> }
  | ({ kind: 'found' } & FoundBook);

/** What the service's answer about a cover means. The catalogue's book is saved on this phone. */
export async function findingOf(visit: Visit, outcome: CoverJobOutcome): Promise<CoverFinding> {
  const { scan: t } = currentStrings();
  if (outcome.kind === 'failed') return { kind: 'failed', error: outcome.error || t.notRecognised };

  const { result } = outcome;
  const { book_id: bookId, confidence = null, proposal = null } = result;
  if (!bookId) return { kind: 'failed', error: t.badResult };
  if (result.library_candidates?.length) return { kind: 'choose', choice: choiceOf(result) };

  const book = await localBookOf(visit, bookId, result);
  if (!book) return { kind: 'failed', error: t.badResult };
  return { kind: 'found', bookId, book, confidence, proposal };
}

/** The catalogue's books to choose from, or else a new one with the title that was read. */
function choiceOf({ library_candidates: candidates = [], title = null, book }: CoverJobResult) {
  return {
    candidates,
    extracted: title ? { title, author: book?.author ?? null } : null,
    createTitle: title ?? book?.title ?? null,
  };
}

/** The book that was found: the catalogue's, or the unidentified one with its proposed title. */
async function localBookOf(
  { guard }: Visit,
  bookId: string,
  { book, proposal }: CoverJobResult,
): Promise<Book | null> {
  if (!proposal) return book ? guard(saveSharedBook(book).then(getBook)) : null;
  const { title, author = null, publisher = null } = proposal;
  // Another phone may have looked up the barcode: then this one asks the service for the book.
  const unnamed = (await guard(getBook(bookId))) ?? (await guard(latestBook(bookId)));
  return unnamed ? { ...unnamed, title, author, publisher } : null;
}
