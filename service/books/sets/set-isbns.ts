/*
 * Moves an ISBN between a set and one of its volumes when it was filed under the wrong one. The
 * check routes report what is known and whether a change applies at once or waits for review. The
 * confirm routes turn the request into a `Numbered`, and then either open a case with it or pass
 * it to `putIntoSet` or `giveToVolume` inside a transaction. Both of these change the catalogue
 * first and the family's shelf after it, because the shelf rows need the ids of volumes that may
 * just have been added.
 */
import {
  type IsbnToVolumeCheck,
  type IsbnToVolumeRequest,
  type SetChange,
  type SetIsbnCheck,
  type SetIsbnRequest,
} from '@/api/wire/sets';
import { Limits } from '@/constants/limits';
import { beginning } from '@/lib/beginning';
import { setSizeFromTitle } from '@/lib/book-title';

import { isbnOf } from '../../catalogue/books';
import { type Callers, may, type Member } from '../../core/callers';
import { type Fields } from '../../core/fields';
import { Refusal } from '../../core/refusal';
import { liveRows, patchRow, type Row, valuesOf, writeRow } from '../../core/rows';
import { type Service } from '../../core/service';
import { addVolumes } from '../add-volumes';
import {
  type Book,
  getBook,
  HERE,
  insertBook,
  isInvented,
  makeKnown,
  updateBook,
} from '../catalogue';
import { isbnOn } from '../facts';
import { type Contributor } from '../ledger';
import { mergeBook, ownCopy } from '../same-book/merge-books';
import { newVolumes } from './list-volumes';
import { boxOf } from '../photos/page-evidence';
import { EVERY_ENTRY } from '../offered';
import { isTitled } from '../same-title';
import { caseOf, type Numbered, openCase } from './set-cases';
import { freeNumbers, volumesOf } from '../set-parts';
import { onShelf, shelfRow, shelve, theBook } from '../shelf';

/** Another book with this ISBN. One with the same title is left out, since it is `book` itself. */
const holderOf = ({ db }: Service, familyId: string, book: Book, isbn: string | null) =>
  db.get<Book>(
    `SELECT * FROM books
     WHERE ${HERE} AND isbn = ? AND id <> ? AND title_key IS NOT ? AND kind <> 'volume'`,
    ...[familyId, isbn, book.id, book.title_key],
  );

/**
 * Reads the part that both confirm routes share. Blank titles stay in the list, because a title's
 * position is its number: with Owl, a blank and Bat, `othersOf` still gives Bat the number 3.
 */
function askedIn(who: Member, body: Fields<keyof SetIsbnRequest>): Numbered {
  const volumes = body
    .texts('volumes', 100)
    .map((title) => beginning(title.trim(), Limits.bookTitle));
  const self_no = body.number('self_no') ?? 1;
  // Refuses a `self_no` outside the list, such as 0 or 4 of 3, and one that points at a blank
  // title. Later code relies on this title being there.
  if (!volumes[self_no - 1]) throw new Refusal(400, 'invalid_field');
  // Whoever may not shelve books adds none this way either.
  const have_all = body.text('have', 10) === 'all' && may(who, 'inventory');
  return { volumes, self_no, have_all, set_title: body.text('set_title', Limits.bookTitle) };
}

/** The other titles with their places in the set. */
const othersOf = ({ volumes, self_no }: Numbered) =>
  volumes.flatMap((title, at) => (title && at !== self_no - 1 ? { title, no: at + 1 } : []));

/** Makes the book a volume of the set that has its number, or of a new set. Its readings stay with it. */
function putIntoSet(service: Service, who: Contributor, asked: Book, said: Numbered): SetChange {
  const { db } = service;
  const { familyId } = who;
  // From here on, the family's own copy is the one that changes, so the number and the holder are
  // looked up for it and not for `asked`.
  const book = ownCopy(service, familyId, asked);
  const isbn = isbnOn(service, familyId, book);
  // Without an ISBN there is no holder, since in SQL a comparison with null matches no row.
  const holder = holderOf(service, familyId, book, isbn);
  const { set_title: title, self_no, volumes, have_all } = said;
  const { author, publisher } = book;
  // If a set already has the number, the family's copy of it takes the title that was asked for.
  // Otherwise a new set is made with the number. A single book that holds the number isn't turned
  // into the set, but joins it further down.
  const set =
    holder?.kind === 'set'
      ? ownCopy(service, familyId, holder, { title })
      : insertBook(service, { title, isbn, author, publisher, family_id: familyId, kind: 'set' });
  // Has to be read before the set is shelved below, or the set would seem to have been at home all
  // along.
  const isHome = onShelf(db, familyId, set.id);
  const numberFor = freeNumbers(db, familyId, set.id);
  // Looked up before the book joins the set, or the book would find itself under its own title.
  const listed = volumesOf(db, familyId, set.id).find(isTitled(book.title));
  const into = { kind: 'volume', parent_id: set.id, isbn: null };
  // If the set already lists this title, the book gives up its number and is merged into that
  // volume, which keeps its place. Otherwise the book itself becomes the volume.
  updateBook(db, book.id, listed ? { isbn: null } : { ...into, volume_no: numberFor(self_no) });
  if (listed) mergeBook(service, familyId, book.id, listed.id);
  // A single book that had the same number becomes a volume too. The number asked for it follows
  // the titles named: 3 if there are two of them.
  if (holder?.kind === 'single') {
    ownCopy(service, familyId, holder, { ...into, volume_no: numberFor(volumes.length + 1) });
  }
  const { id: volumeId } = listed ?? book;
  // Deletes the family's note that this number is printed on the volume, since the number is now
  // the set's. Notes of other numbers stay.
  for (const { id, ...fact } of liveRows(db, familyId, 'family_book_facts')) {
    if (fact.book_id !== volumeId || fact.field !== 'printed_isbn' || fact.value !== isbn) continue;
    writeRow(service, familyId, 'family_book_facts', id, fact, { deleted: true });
  }
  // Compared with the set as it is now, with the book already in it, so that no title is added
  // twice.
  const others = newVolumes(service, familyId, set.id, othersOf(said));
  const { books } = addVolumes(service, who, set, others);
  makeKnown(db, familyId, set.id);
  if (have_all) {
    for (const id of [set.id, volumeId, ...books.map((one) => one.id)]) shelve(service, who, id);
    // A set that wasn't at home gets the book's place. The book then stands wherever the set does,
    // unless the book is in a family set.
    const [row, whole] = [volumeId, set.id].map((id) => shelfRow(db, familyId, id)!);
    const { location_id: place, set_id: ownSet } = valuesOf(row!);
    if (place && !isHome) {
      patchRow(service, familyId, 'family_books', whole!.id, { location_id: place });
      // For a book in a family set, `follows` is false, which spreads to nothing, so its place
      // stays. Otherwise a book from the basket hands the basket to the set and has no place of
      // its own.
      const follows = !ownSet && { location_id: null };
      patchRow(service, familyId, 'family_books', row!.id, { ...follows });
    }
  }
  return { status: 'applied', set_id: set.id };
}

const READINGS = ['reading_logs', 'family_notes', 'family_vocab'];

/** Moves rows from the set to its volume. The family has noted them under the number, which is the volume's. */
function moveRows(
  service: Service,
  familyId: string,
  tabs: string[],
  from: string,
  to: string,
): void {
  const rows = service.db.all<Row>(
    'SELECT * FROM rows WHERE family_id = ? AND book_id = ?',
    familyId,
    from,
  );
  // Tab and id stay the same and the book changes. The deleted and hidden marks are passed on, or
  // the move would bring back rows that the family had removed.
  for (const row of rows.filter(({ tab }) => tabs.includes(tab))) {
    writeRow(
      service,
      familyId,
      row.tab,
      row.id,
      { ...valuesOf(row), book_id: to },
      { deleted: row.deleted === 1, hidden: row.hidden === 1 },
    );
  }
}

/** The number goes from the set to the volume that it is printed on. */
function giveToVolume(
  service: Service,
  who: Member,
  book: Book,
  { volumes: titles, self_no: selfNo, have_all: haveAll }: Numbered,
): SetChange {
  const { db } = service;
  const { familyId } = who;
  const { isbn } = book;
  // Remembered before the next update makes every such book a set, because the steps below treat a
  // former single book differently.
  const wasSet = book.kind === 'set';
  const title = titles[selfNo - 1]!;
  updateBook(db, book.id, { kind: 'set', isbn: null });
  const there = volumesOf(db, familyId, book.id);
  // A volume with this title takes the number if it has none. One that has its own number keeps
  // it, and a new volume is added instead.
  const known = there.filter(isTitled(title)).find(({ isbn: own }) => !own);
  if (known) updateBook(db, known.id, { isbn });
  // A book that was a set already gets just the missing volume, at the end: number 3 after two. A
  // former single book gets all the titles named, by position: of Owl and Bat with `self_no` 1,
  // Owl is 1 with the number and Bat is 2 without.
  const fresh = known
    ? []
    : wasSet
      ? [{ title, no: there.length + 1, isbn }]
      : titles.flatMap((one, at) =>
          one ? { title: one, no: at + 1, isbn: at === selfNo - 1 ? isbn : null } : [],
        );
  const { books } = addVolumes(service, who, book, fresh);
  // At most one of the new volumes carries the number, so its position finds the created book.
  // This relies on the box having had an ISBN, which the route checks first, and on `addVolumes`
  // returning books in the order given.
  const volume = known ?? books[fresh.findIndex((one) => one.isbn)]!;
  // Comes before the check of `inventory`, so that readings follow the number for people who may
  // only log as well.
  moveRows(service, familyId, READINGS, book.id, volume.id);

  const done: SetChange = { status: 'applied', volume_id: volume.id };
  // Somebody who may only log readings can't change the shelf.
  if (!may(who, 'inventory')) return done;

  const row = shelfRow(db, familyId, book.id);
  if (!wasSet && !haveAll) {
    // The family has only this volume, so the set's place on the shelf and in the plan is the volume's.
    moveRows(service, familyId, ['family_books', 'plan_picks'], book.id, volume.id);
  } else if (row && !row.deleted) {
    // The box stays on the shelf here, and the volumes join it: the added ones if the family has
    // them all, otherwise the one with the number. If the box has no live row, nothing is shelved.
    for (const { id } of haveAll ? books : [volume]) shelve(service, who, id);
  }
  return done;
}

/** Corrects a number that is printed on a box and was filed under one of its books, or the other way round. */
export function setIsbnRoutes({ adult }: Callers, service: Service): void {
  const { db } = service;
  // One invented book among those concerned is enough for a review. A holder that doesn't exist is
  // passed over.
  const verdict = (...books: (Book | undefined)[]) =>
    books.some((book) => book && isInvented(book)) ? 'review' : 'auto';

  adult.post<SetIsbnCheck>('/books/:id/set-isbn/check', ({ who, param }) => {
    const book = theBook(service, who, param('id'));
    const isbn = isbnOn(service, who.familyId, book);
    const holder = holderOf(service, who.familyId, book, isbn);
    const box = boxOf(service, who, book);
    // The check for a number comes first, so that a book without one can't match an entry that has
    // none either.
    const entry = EVERY_ENTRY.find((one) => isbn && isbnOf(one) === isbn);
    return {
      isbn,
      verdict: verdict(book, holder),
      case: caseOf(service, 'set', who.familyId, book.id),
      suggest_title: box?.title ?? null,
      suggest_count: box?.volumes.length ?? setSizeFromTitle(book.title),
      suggest_volumes: box?.volumes.filter((title) => title !== book.title) ?? [],
      holder_title: holder?.title ?? null,
      same_title: entry?.title === book.title,
      photo: !!box,
    };
  });

  adult.post<SetChange, SetIsbnRequest>('/books/:id/set-isbn/confirm', ({ who, param, body }) => {
    const book = theBook(service, who, param('id'));
    const asked = askedIn(who, body);
    // Asked for separately, because `askedIn` also serves the other route, which needs no title
    // for the set.
    const title = body.required('set_title', Limits.bookTitle);
    if (book.kind !== 'single') {
      // The app repeats a request that was carried out, but whose answer was lost.
      const set = book.parent_id ? getBook(db, book.parent_id) : undefined;
      // The parent's title is what tells a repeat from a new request: the same title gets the same
      // answer, another one is a conflict.
      if (set?.title === title) return { status: 'applied', set_id: set.id };
      throw new Refusal(409, 'already_split');
    }
    const holder = holderOf(service, who.familyId, book, isbnOn(service, who.familyId, book));
    if (verdict(book, holder) === 'review') {
      return openCase(service, 'set', who, book.id, asked);
    }
    return db.transaction(() => putIntoSet(service, who, book, asked));
  });

  adult.post<IsbnToVolumeCheck>('/books/:id/isbn-to-volume/check', ({ who, param }) => {
    const book = theBook(service, who, param('id'));
    const entry = EVERY_ENTRY.find((one) => book.isbn && isbnOf(one) === book.isbn);
    return {
      isbn: book.isbn,
      verdict: verdict(book),
      case: caseOf(service, 'volume', who.familyId, book.id),
      volumes: volumesOf(db, who.familyId, book.id).map(({ id, title, isbn }) => ({
        id,
        title,
        has_isbn: !!isbn,
      })),
      suggest_volume: entry && entry.title !== book.title ? entry.title : null,
      suggest_count: setSizeFromTitle(book.title),
    };
  });

  adult.post<SetChange, IsbnToVolumeRequest>(
    '/books/:id/isbn-to-volume/confirm',
    ({ who, param, body }) => {
      const book = theBook(service, who, param('id'));
      const asked = askedIn(who, body);
      // A book without a number has either handed it on already or had none to give. If a volume
      // with the title asked for has a number, the first case is assumed and the earlier answer is
      // given again.
      if (!book.isbn) {
        const done = volumesOf(db, who.familyId, book.id)
          .filter(isTitled(asked.volumes[asked.self_no - 1]!))
          .find(({ isbn }) => isbn);
        if (done) return { status: 'applied', volume_id: done.id };
        throw new Refusal(409, 'already_split');
      }
      if (book.kind === 'volume') throw new Refusal(409, 'already_split');
      if (isInvented(book)) return openCase(service, 'volume', who, book.id, asked);
      // The family's copy is made inside the transaction, so that it isn't left behind if the move
      // fails.
      return db.transaction(() =>
        giveToVolume(service, who, ownCopy(service, who.familyId, book), asked),
      );
    },
  );
}
