import {
  type AdoptAnswer,
  type AdoptRequest,
  type LookupProposal,
  type NamedAnswer,
  type QueuedAnswer,
} from '@/api/wire/scanning';
import { normAuthor, sameAuthor } from '@/lib/same-work';

import { mayAttempt } from '../../core/attempts';
import { type Callers, type Member } from '../../core/callers';
import { type Fields } from '../../core/fields';
import { Refusal } from '../../core/refusal';
import { withoutEmpty } from '../../core/rows';
import { type Service } from '../../core/service';
import { isSigned } from '../../core/signature';
import { isAllowed, mustBeAllowed } from '../../family/rights';
import {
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
import { keepJobPhoto } from '../photos/cover-jobs';
import { progressOf, startEvaluation } from '../evaluation/evaluation';
import { isbnOn } from '../facts';
import { bookBehind, booksByIsbn, cleanIsbn } from '../find-book';
import { anyEdition, findOnShelf, replaceAtHome } from '../same-book/any-edition';
import { complete, isLookedFor, startLookup } from './identify';
import { contribute } from '../ledger';
import { mergeBook, noteSeenIsbn } from '../same-book/merge-books';
import { saidOf } from '../same-book/own-words';
import { askOutside } from '../outside/outside-books';
import { isNumber } from '../same-title';
import { onShelf, shelve, theBook, wasRead } from '../shelf';
import { titleKey } from '../title-keys';

const DAY_MS = 86_400_000;
const LOOKUPS_A_DAY = 30;

/** Whether two titles are the same, apart from capitals, spaces and punctuation. */
const isAlike = (one: string, other: string) => {
  const letters = (title: string) => title.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
  return letters(one) === letters(other);
};

/** Giving a scanned barcode its book, by the service's own search or by what the family says. */
export function identifyRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  /** Whether the book is this family's own. */
  const isOpen = (who: Member, book: Book) => book.family_id === who.familyId;
  const naming = (body: Fields) => ({
    title: body.required('title', 300),
    // An author or publisher that is left out here may have been said before, and stays.
    ...withoutEmpty({
      author: body.textOrNull('author', 300),
      publisher: body.textOrNull('publisher', 300),
    }),
  });

  /**
   * Names a scanned book as another edition of `other`. A book that has a name already is refused,
   * unless it is such an edition: then the app only repeats a request whose answer was lost.
   */
  const nameAsEdition = (book: Book, other: Book) => {
    if (other.kind !== 'single' || isNameless(other)) throw new Refusal(409, 'invalid_field');
    if (!isNameless(book)) {
      if (book.work && book.work === other.work && book.id !== other.id) return;
      throw new Refusal(409, 'invalid_field');
    }
    const { title, author, publisher, cover_url, text_form, audience, insight, waiting } = other;
    const work = other.work ?? other.id;
    if (!other.work) updateBook(db, other.id, { work });
    const known = {
      title,
      author,
      publisher,
      cover_url,
      text_form,
      audience,
      work,
      ...saidOf(book),
    };
    const ai_status = insight ? 'done' : 'none';
    updateBook(db, book.id, { ...known, insight, waiting, ai_status, ai_error: null });
  };

  member.post<NamedAnswer>('/books/:id/name-scanned', ({ who, param, body }) => {
    const book = theBook(service, who, param('id'));
    const editionOf = body.text('edition_of', 64);
    if (!editionOf && !isNameless(book)) {
      return { queued: startEvaluation(service, book.id), reason: 'already', book_id: book.id };
    }
    return db.transaction(() => {
      if (editionOf) nameAsEdition(book, theBook(service, who, editionOf));
      else {
        const printed = ['price', 'pubdate', 'producer', 'translator'].map((name) => [
          name,
          body.textOrNull(name, 300),
        ]);
        const pages = body.number('pages');
        const known = {
          ...naming(body),
          ...withoutEmpty({ ...Object.fromEntries(printed), pages }),
        };
        updateBook(db, book.id, { ...known, ai_status: 'none', ai_error: null });
        contribute(service, who, 'isbn_named', { bookId: book.id });
      }
      replaceAtHome(service, who.familyId, book.id);
      return { queued: startEvaluation(service, book.id, who), book_id: book.id };
    });
  });

  const merge = (who: Member, book: Book, into: Book) => {
    if (book.id === into.id) return;
    if (!isOpen(who, book) || !isNameless(book)) throw new Refusal(409, 'invalid_field');
    mergeBook(service, who.familyId, book.id, into.id);
  };

  member.post<QueuedAnswer>('/books/:id/claim-volume', ({ who, param, body }) => {
    mustBeAllowed(service, who, 'inventory');
    const volume = theBook(service, who, body.required('volume_id', 64));
    if (volume.kind !== 'volume') throw new Refusal(409, 'invalid_field');
    return db.transaction(() => {
      merge(who, theBook(service, who, param('id')), volume);
      shelve(service, who, volume.id);
      return { queued: startEvaluation(service, volume.id, who) };
    });
  });

  /**
   * Whether a book with another ISBN was merged into this one, as when a parent picks this book for a
   * scanned barcode. If another title is typed for that barcode later, this book stays as it is.
   */
  const hadOwnNumber = ({ familyId }: Member, { id, isbn }: Book) =>
    Boolean(
      db.get(
        'SELECT 1 FROM books WHERE merged_into = ? AND isbn <> ? AND family_id = ?',
        ...[id, isbn, familyId],
      ),
    );
  /**
   * Whether two books have the same number and title. The same title may have reached the service
   * twice: as a book of its own, and as the name of the scanned barcode.
   */
  const isOne = (book: Book, other: Book) =>
    book.isbn !== null && book.isbn === other.isbn && book.title_key === other.title_key;

  member.post('/books/:id/retire-into', ({ who, param, body }) => {
    mustBeAllowed(service, who, 'inventory');
    const into = theBook(service, who, body.required('into', 64));
    const book = theBook(service, who, param('id'));
    const isTyped = (one: Book) => isOpen(who, one) && !isbnOn(service, who.familyId, one);
    // A book that has a name is merged only in these cases: `into` is the same book; the family has
    // typed `into` while the service gave the barcode another name; or the phone has already moved the
    // barcode to `into`, and `book` was left without it.
    const isIt =
      isOne(book, into) ||
      (isTyped(into) && !hadOwnNumber(who, book)) ||
      (isTyped(book) && !onShelf(db, who.familyId, book.id));
    db.transaction(() => {
      if (isIt && !isInvented(book)) mergeBook(service, who.familyId, book.id, into.id);
      else merge(who, book, into);
    });
  });

  member.post<QueuedAnswer>('/books/:id/lookup-later', ({ who, param }) => {
    const book = theBook(service, who, param('id'));
    if (!isNameless(book)) return { queued: false, reason: 'already' };
    if (isLookedFor(service, book.id)) return { queued: false, reason: 'running' };
    const asked = `lookup:${who.familyId}`;
    if (!mayAttempt(service, asked, LOOKUPS_A_DAY, DAY_MS)) {
      return { queued: false, reason: 'quota' };
    }
    return { queued: startLookup(service, book.id) };
  });

  member.get<{ proposal: LookupProposal | null }>(
    '/books/:id/lookup-proposal',
    ({ who, param }) => {
      const { proposal } = theBook(service, who, param('id'));
      return { proposal: proposal && JSON.parse(proposal) };
    },
  );
  member.post('/books/:id/lookup-proposal/reject', ({ who, param }) => {
    updateBook(db, theBook(service, who, param('id')).id, { proposal: null });
  });

  /** Takes in the book that somebody has found or typed, perhaps for a barcode that they have scanned. */
  member.post<AdoptAnswer, AdoptRequest>('/books/adopt', ({ who, body }) => {
    const isbn = cleanIsbn(body.text('isbn', 40));
    const scanned = cleanIsbn(body.text('scan_isbn', 40)) ?? isbn;
    const refused = bookBehind(service, who.familyId, body.text('not_this', 64)) || null;
    return db.transaction(() => {
      const carriers = (code: string | null) =>
        code ? booksByIsbn(service, who.familyId, code, refused) : [];
      const waiting = carriers(scanned).find(isNameless);
      /** The book that was found or typed, if it is known already. */
      const findKnown = (): Book | undefined => {
        const picked = body.textOrNull('book_id', 64);
        if (picked) return theBook(service, who, picked);
        const title = body.text('title', 300);
        const alike = [isbn, scanned].flatMap(carriers).find((book) => isAlike(book.title, title));
        if (alike) return alike;
        // If the title was typed for a scanned book without a name, or after the user has refused a
        // book, only a book with this title will do. Otherwise, any named book with the barcode does.
        const needsTitle = refused || (!isbn && waiting);
        const numbered = carriers(isbn ?? scanned).find((book) => !isNameless(book));
        if (numbered && !needsTitle) return numbered;
        return isbn ? undefined : namesake(who, body, refused);
      };
      const known = findKnown();
      const book = known ?? waiting ?? insertBook(service, ownBook(who, body, scanned, refused));
      if (known && waiting) {
        mergeBook(service, who.familyId, waiting.id, known.id);
        const isOnlyRead =
          !isAllowed(service, who, 'inventory') && wasRead(db, who.familyId, known.id);
        if (isOnlyRead) findOnShelf(service, who.familyId, known.id);
      }
      if (!known && waiting) {
        const told = naming(body);
        // A search may have found another edition. What the family has said of the book holds, so the
        // publisher that was found only fills a gap at the end.
        const isFound = body.text('source', 40) !== 'manual';
        const sure = isFound ? { ...told, publisher: null, ...saidOf(waiting) } : told;
        const named = { ...sure, ...coverOf(body), ai_status: 'none', ai_error: null };
        updateBook(db, waiting.id, named);
        replaceAtHome(service, who.familyId, waiting.id);
        complete(service, getBook(db, waiting.id)!, told);
      }
      // The merge may have given the family its own copy of the known book, for example to hold the
      // volumes that it had listed for the waiting one.
      const { id } = theBook(service, who, book.id);
      // Without this note, the next scan would bring the refused book again.
      if (refused) noteSeenIsbn(service, who.familyId, id, scanned);
      makeKnown(db, who.familyId, id);
      keepJobPhoto(service, who, getBook(db, id)!, body.text('job_id', 64));
      startEvaluation(service, id, who);
      if (!known) askOutside(service, book.isbn, 'lookup', id);
      const adopted = getBook(db, id)!;
      return { book: wireBook(adopted), status: progressOf(adopted) };
    });
  });
  /**
   * The book that is meant by a title without an ISBN, if only one can be meant. Books at home come
   * first, then the family's own, then all others.
   */
  const namesake = (
    { familyId }: Member,
    body: Fields,
    refused: string | null,
  ): Book | undefined => {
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
  };
  /**
   * What the family's new book consists of. If the user has refused the book that is filed under the
   * barcode, the new one gets the number only as `printed_isbn`.
   */
  const ownBook = (who: Member, body: Fields, isbn: string | null, refused: string | null) => ({
    ...naming(body),
    ...coverOf(body),
    family_id: who.familyId,
    meta_source: body.textOrNull('source', 40),
    ...(refused ? { printed_isbn: isbn } : { isbn }),
  });
  /** The cover that was sent along, if its signature shows that a search of this service has offered it. */
  const coverOf = (body: Fields) => {
    const cover_url = body.text('cover_url');
    return cover_url && isSigned(service, cover_url, body.text('cover_sig', 100))
      ? { cover_url }
      : {};
  };
}
