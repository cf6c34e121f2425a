import { type AdoptAnswer, type AdoptRequest } from '@/api/wire/scanning';
import { normAuthor, sameAuthor } from '@/lib/same-work';

import { type Member } from '../../core/callers';
import { type Fields, type FieldsOf } from '../../core/fields';
import { withoutEmpty } from '../../core/rows';
import { type Service } from '../../core/service';
import { isSigned } from '../../core/signature';
import { isAllowed } from '../../family/rights';
import {
  ANY_EDITION,
  type Book,
  getBook,
  HERE,
  insertBook,
  isInvented,
  isNameless,
  makeKnown,
  updateBook,
  wireBook,
} from '../catalogue';
import { progressOf, startEvaluation } from '../evaluation/evaluation';
import { bookBehind, booksByIsbn, cleanIsbn } from '../find-book';
import { askOutside } from '../outside/outside-books';
import { keepJobPhoto } from '../photos/cover-jobs';
import { anyEdition, findOnShelf, replaceAtHome } from '../same-book/any-edition';
import { mergeBook, noteSeenIsbn } from '../same-book/merge-books';
import { saidOf } from '../same-book/own-words';
import { isNumber, isTitled } from '../same-title';
import { onShelf, theBook, wasRead } from '../shelf';
import { titleKey } from '../title-keys';
import { complete } from './identify';

interface Asked {
  who: Member;
  body: FieldsOf<AdoptRequest>;
  /** Of the book that was found or typed. */
  isbn: string | null;
  /** The barcode that the user has scanned before. Without one, it is the same as `isbn`. */
  scanned: string | null;
  /** The id of a book that the barcode has led to, but that the user has refused. */
  refused: string | null;
}

/** Takes in the book that somebody has found or typed, perhaps for a barcode that they have scanned. */
export function adoptBook(service: Service, who: Member, body: Asked['body']): AdoptAnswer {
  const { db } = service;
  const asked = readRequest(service, who, body);
  return db.transaction(() => {
    const waiting = carriers(service, asked, asked.scanned).find(isNameless);
    const known = findKnown(service, asked, waiting);
    if (waiting && known) joinKnown(service, who, waiting, known);
    else if (waiting) nameWaiting(service, asked, waiting);
    const book = known ?? waiting ?? insertBook(service, newBook(service, asked));
    // The merge may have given the family its own copy of the known book, for example to hold the
    // volumes that it had listed for the waiting one.
    const { id } = theBook(service, who, book.id);
    // Without this note, the next scan would bring the refused book again.
    if (asked.refused) noteSeenIsbn(service, who.familyId, id, asked.scanned);
    makeKnown(db, who.familyId, id);
    keepJobPhoto(service, who, getBook(db, id)!, body.text('job_id', 64));
    startEvaluation(service, id, who);
    if (!known) askOutside(service, book.isbn, 'lookup', id);
    const adopted = getBook(db, id)!;
    return { book: wireBook(adopted), status: progressOf(adopted) };
  });
}

function readRequest(service: Service, who: Member, body: Asked['body']): Asked {
  const isbn = cleanIsbn(body.text('isbn', 40));
  const scanned = cleanIsbn(body.text('scan_isbn', 40)) ?? isbn;
  const refused = bookBehind(service, who.familyId, body.text('not_this', 64)) || null;
  return { who, body, isbn, scanned, refused };
}

const carriers = (service: Service, { who, refused }: Asked, isbn: string | null): Book[] =>
  isbn ? booksByIsbn(service, who.familyId, isbn, refused) : [];

/** The book that was found or typed, if it is known already. */
function findKnown(service: Service, asked: Asked, waiting?: Book): Book | undefined {
  const { who, body, isbn, scanned, refused } = asked;
  const picked = body.textOrNull('book_id', 64);
  if (picked) return theBook(service, who, picked);
  const title = body.text('title', 300);
  const alike = [isbn, scanned]
    .flatMap((number) => carriers(service, asked, number))
    .find(isTitled(title));
  if (alike) return alike;
  // If the title was typed for a scanned book without a name, or after the user has refused a
  // book, only a book with this title will do. Otherwise, any named book with the barcode does.
  const needsTitle = refused || (!isbn && waiting);
  const numbered = carriers(service, asked, isbn ?? scanned).find((book) => !isNameless(book));
  if (numbered && !needsTitle) return numbered;
  return isbn ? undefined : namesake(service, asked);
}

/**
 * The book that is meant by a title without an ISBN, if only one can be meant. Books at home come
 * first, then the family's own, then all others.
 */
function namesake(service: Service, { who, body, refused }: Asked): Book | undefined {
  const { db } = service;
  const { familyId } = who;
  const [title, author] = [body.text('title', 300), normAuthor(body.text('author', 300))];
  if (isNumber(title)) return undefined;
  const found = db
    .all<Book>(
      `SELECT * FROM books WHERE ${HERE} AND title_key = ? AND id IS NOT ?`,
      ...[familyId, titleKey(title), refused],
    )
    .filter((book) => !author || sameAuthor(author, normAuthor(book.author)));
  const atHome = found.filter(({ id }) => onShelf(db, familyId, id));
  const own = found.filter(({ family_id }) => family_id !== null);
  const [only, another] = [atHome, own, found].find((books) => books.length > 0) ?? [];
  if (!only || another) return undefined;
  const isOwn = only.family_id !== null || atHome.length > 0 || body.has('scan_isbn');
  return isOwn || isInvented(only) ? only : anyEdition(service, familyId, only);
}

/** The scanned book that waits for its name turns out to be one that is known already. */
function joinKnown(service: Service, who: Member, waiting: Book, known: Book): void {
  mergeBook(service, who.familyId, waiting.id, known.id);
  const isOnlyRead =
    !isAllowed(service, who, 'inventory') && wasRead(service.db, who.familyId, known.id);
  if (isOnlyRead) findOnShelf(service, who.familyId, known.id);
}

/** The scanned book gets the name that was found or typed for it. */
function nameWaiting(service: Service, { who, body }: Asked, waiting: Book): void {
  const { db } = service;
  const told = naming(body);
  // A search may have found another edition. What the family has said of the book holds, so the
  // publisher that was found only fills a gap at the end.
  const isFound = body.text('source', 40) !== 'manual';
  const sure = isFound ? { ...told, publisher: null, ...saidOf(waiting) } : told;
  const named = { ...sure, ...coverOf(service, body), ai_status: 'none', ai_error: null };
  updateBook(db, waiting.id, named);
  replaceAtHome(service, who.familyId, waiting.id);
  complete(service, getBook(db, waiting.id)!, told);
}

/** A search by subject finds some edition of a book, as one by title does. */
const sourceIn = (body: Asked['body']) => {
  const source = body.textOrNull('source', 40);
  return source === 'ai_search' ? ANY_EDITION : source;
};

/**
 * What the family's new book consists of. If the user has refused the book that is filed under the
 * barcode, the new one gets the number only as `printed_isbn`.
 */
const newBook = (service: Service, { who, body, scanned, refused }: Asked) => ({
  ...naming(body),
  ...coverOf(service, body),
  family_id: who.familyId,
  meta_source: sourceIn(body),
  ...(refused ? { printed_isbn: scanned } : { isbn: scanned }),
});

export const naming = (body: Fields) => ({
  title: body.required('title', 300),
  // An author or publisher that is left out here may have been said before, and stays.
  ...withoutEmpty({
    author: body.textOrNull('author', 300),
    publisher: body.textOrNull('publisher', 300),
  }),
});

/** The cover that was sent along, if its signature shows that a search of this service has offered it. */
const coverOf = (service: Service, body: Asked['body']) => {
  const cover_url = body.text('cover_url');
  return cover_url && isSigned(service, cover_url, body.text('cover_sig', 100))
    ? { cover_url }
    : {};
};
