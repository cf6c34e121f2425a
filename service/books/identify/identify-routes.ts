import {
  type AdoptAnswer,
  type AdoptRequest,
  type LookupProposal,
  type NamedAnswer,
  type QueuedAnswer,
} from '@/api/wire/scanning';

import { mayAttempt } from '../../core/attempts';
import { type Callers, type Member } from '../../core/callers';
import { Refusal } from '../../core/refusal';
import { withoutEmpty } from '../../core/rows';
import { type Service } from '../../core/service';
import { mustBeAllowed } from '../../family/rights';
import { type Book, isInvented, isNameless, updateBook } from '../catalogue';
import { startEvaluation } from '../evaluation/evaluation';
import { isbnOn } from '../facts';
import { replaceAtHome } from '../same-book/any-edition';
import { contribute } from '../ledger';
import { mergeBook } from '../same-book/merge-books';
import { saidOf } from '../same-book/own-words';
import { onShelf, shelve, theBook } from '../shelf';
import { adoptBook, naming } from './adopt';
import { isLookedFor, startLookup } from './identify';

const DAY_MS = 86_400_000;
const LOOKUPS_A_DAY = 30;

/** Giving a scanned barcode its book, by the service's own search or by what the family says. */
export function identifyRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  /** Whether the book is this family's own. */
  const isOpen = (who: Member, book: Book) => book.family_id === who.familyId;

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
    return { queued: startLookup(service, book.id, who.userId) };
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

  member.post<AdoptAnswer, AdoptRequest>('/books/adopt', ({ who, body }) =>
    adoptBook(service, who, body),
  );
}
