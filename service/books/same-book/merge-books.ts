import { Limits } from '@/constants/limits';
import { beginning } from '@/lib/beginning';
import { bookColumns, SYNCED_TABLES } from '@/store/schema';

import { fillRow, nextRev, patchRow, type Row, valuesOf, writeRow } from '../../core/rows';
import { newId, type Service } from '../../core/service';
import {
  type Book,
  getBook,
  insertBook,
  insightIn,
  isAnyEdition,
  isInvented,
  isNameless,
  makeKnown,
  updateBook,
} from '../catalogue';
import { askForEvaluation } from '../evaluation/evaluation';
import { isPrivate, keepWarnings } from '../evaluation/take-over';
import { noteFact } from '../facts';
import { bookBehind } from '../find-book';
import { awaitOther } from '../ledger';
import { isTitled } from '../same-title';
import { ofAnyEdition, ownWords, PRINTED } from './own-words';
import { freeNumbers, partsOf, volumesOf } from '../set-parts';
import { filedIn, joinShelfRows, keepPhotoAtHome, shelfRow } from '../shelf';

/**
 * For a book that other families keep as it is: this family has another book in its place from now on,
 * and its phones hear of that with the next sync.
 */
const RENAME = `REPLACE INTO book_aliases (family_id, client_id, book_id, rev) VALUES (?, ?, ?, ?)`;

/** Tables whose entries a merge moves to the other book, as it does with the family's rows. */
const NAMING = ['cover_samples', 'volume_reports'];

/**
 * The family's book `fromId` turns out to be `otherId`, which takes over all that the family has
 * noted. If the family has listed volumes for its book, or has said more of it than others know, the
 * family gets its own copy of `otherId`, so that nothing changes for other families. An invented book
 * is never copied.
 */
export function mergeBook(
  service: Service,
  familyId: string,
  fromId: string,
  otherId: string,
): void {
  const { db } = service;
  const known = getBook(db, fromId)!;
  const from = isAnyEdition(known) ? ofAnyEdition(service, familyId, known) : known;
  const other = getBook(db, bookBehind(service, familyId, otherId))!;
  if (from.id === other.id) return;
  const isBox = other.kind === 'single' && volumesOf(db, familyId, fromId).length > 0;
  const words = ownWords(service, familyId, from, other);
  const seen = from.family_id === familyId ? insightIn(from) : null;
  const own = seen && isPrivate(seen) ? seen : null;
  const isOwn = isBox || own !== null || Object.keys(words).length > 0;
  const { id: intoId } =
    isOwn && !isInvented(other) ? ownCopy(service, familyId, other, words) : other;
  makeKnown(db, familyId, intoId);
  moveRows(service, familyId, fromId, intoId);
  for (const table of NAMING) {
    const named = `UPDATE OR IGNORE ${table} SET book_id = ? WHERE book_id = ? AND family_id = ?`;
    db.run(named, intoId, fromId, familyId);
  }
  if (from.family_id !== familyId) {
    const aliases = 'UPDATE book_aliases SET book_id = ? WHERE book_id = ? AND family_id = ?';
    db.run(aliases, intoId, fromId, familyId);
    const merged = 'UPDATE books SET merged_into = ? WHERE merged_into = ? AND family_id = ?';
    db.run(merged, intoId, fromId, familyId);
    db.run('DELETE FROM known_books WHERE family_id = ? AND book_id = ?', familyId, fromId);
    db.run(RENAME, familyId, fromId, intoId, nextRev(db));
  } else {
    db.run('UPDATE book_aliases SET book_id = ? WHERE book_id = ?', intoId, fromId);
    const merged = 'UPDATE books SET merged_into = ?1 WHERE id = ?2 OR merged_into = ?2';
    db.run(merged, intoId, fromId);
    db.run('INSERT INTO book_tombstones (rev, book_id) VALUES (?, ?)', nextRev(db), fromId);
  }
  // An alias from an earlier merge may lead the family away from the book that it has now.
  db.run('DELETE FROM book_aliases WHERE family_id = ? AND client_id = ?', familyId, intoId);

  const into = getBook(db, intoId)!;
  awaitOther(service, familyId, fromId, into);
  const isbn = isInBox(service, familyId, into, from.isbn) ? null : from.isbn;
  takePrinted(service, familyId, { ...from, isbn }, into);
  if (own && into.family_id) {
    const others = insightIn(into) ?? own;
    const isSeen = own.evidence_level === 'pages';
    const insight = isSeen ? keepWarnings(own, others) : keepWarnings(others, own);
    const { series, series_no } = others === own ? from : into;
    const judged = { insight: JSON.stringify(insight), ai_status: 'done', series, series_no };
    updateBook(db, intoId, judged);
  }
  noteSeenIsbn(service, familyId, intoId, isbn);
  takeVolumes(service, familyId, fromId, getBook(db, intoId)!);
  if (from.ai_status === 'pending' && !isNameless(from)) askForEvaluation(service, intoId);
}

/** Moves all that the family has noted of one book to the other. */
export function moveRows(service: Service, familyId: string, fromId: string, intoId: string): void {
  const { db } = service;
  const rows = db.all<Row>(
    'SELECT * FROM rows WHERE family_id = ? AND book_id = ?',
    familyId,
    fromId,
  );
  for (const row of rows) {
    // A book has only one row on the shelf. If `intoId` already has a row, `row` is joined to that.
    const stays = row.tab === 'family_books' && shelfRow(db, familyId, intoId);
    const deleted = row.deleted === 1 || Boolean(stays);
    const values = { ...valuesOf(row), book_id: stays ? fromId : intoId };
    if (stays) joinShelfRows(service, familyId, stays, row);
    writeRow(service, familyId, row.tab, row.id, values, { deleted, hidden: row.hidden === 1 });
  }
  nameAlike(service, familyId, fromId, intoId);
}

/**
 * Writes what a family says of a book into the family's own copy, which is made here if the book is
 * everybody's. Other families keep the book as it is.
 */
export function ownCopy(
  service: Service,
  family_id: string,
  book: Book,
  change: Partial<Book> = {},
): Book {
  const { db } = service;
  const { id, ...told } = book;
  const own = book.family_id === family_id ? book : insertBook(service, { ...told, family_id });
  if (own !== book) mergeBook(service, family_id, id, own.id);
  if (Object.keys(change).length > 0) updateBook(db, own.id, change);
  return getBook(db, own.id)!;
}

/** Whether the number is that of the box of this book, or of another volume in the box. */
function isInBox({ db }: Service, familyId: string, book: Book, isbn: string | null): boolean {
  const boxId = book.parent_id ?? book.id;
  return [getBook(db, boxId)!, ...volumesOf(db, familyId, boxId)].some(
    (one) => one.id !== book.id && isbn !== null && one.isbn === isbn,
  );
}

/**
 * Fills in what `into` lacks. A shared book gets nothing from a family's own one: only the family's
 * photo of the cover is kept, in its shelf row.
 */
function takePrinted(service: Service, familyId: string, from: Book, into: Book): void {
  const { db } = service;
  if (from.family_id && !into.family_id) {
    return keepPhotoAtHome(service, familyId, into.id, from.cover_url);
  }
  // A shared book gets no number: if it is a volume, a scan of the single book would find both.
  const names = [...(into.family_id ? (['isbn'] as const) : []), 'cover_url', ...PRINTED] as const;
  // A volume that was only listed by its title has its box's publisher, which gives way to the single book's.
  const isListed = into.kind === 'volume' && into.isbn === null && from.kind !== 'volume';
  const box = isListed ? getBook(db, into.parent_id!) : null;
  const isLacking = (name: (typeof names)[number]) =>
    into[name] === null || (name === 'publisher' && into.publisher === box?.publisher);
  const lacking = names.filter((name) => isLacking(name) && from[name] !== null);
  if (lacking.length === 0) return;
  updateBook(db, into.id, Object.fromEntries(lacking.map((name) => [name, from[name]])));
}

/** Columns that mention a book in a row about something else, such as the cover of a family set. */
const MENTIONS = SYNCED_TABLES.flatMap((tab) =>
  bookColumns(tab).flatMap((column) => (column === 'book_id' ? [] : { tab, column })),
);

/** Replaces a book's id inside other data: where rows mention it, in plans and in news. */
function nameAlike(service: Service, familyId: string, fromId: string, intoId: string): void {
  const { db } = service;
  for (const { tab, column } of MENTIONS) {
    const naming = 'SELECT id FROM rows WHERE family_id = ? AND tab = ? AND data ->> ? = ?';
    for (const { id } of db.all<Row>(naming, familyId, tab, column, fromId)) {
      patchRow(service, familyId, tab, id, { [column]: intoId });
    }
  }
  // Only whole values are replaced. Phones make up ids, and a short one may also stand inside other text.
  const renamed = (text: string) =>
    JSON.parse(text, (_, value: unknown) => (value === fromId ? intoId : value));
  const plans = `SELECT * FROM rows WHERE family_id = ? AND tab = 'plans' AND instr(data, ?)`;
  for (const row of db.all<Row>(plans, familyId, fromId)) {
    patchRow(service, familyId, row.tab, row.id, renamed(row.data));
  }
  const news = 'SELECT id, body FROM news WHERE family_id = ? AND instr(body, ?)';
  for (const { id, body } of db.all<{ id: string; body: string }>(news, familyId, fromId)) {
    db.run('UPDATE news SET body = ? WHERE id = ?', JSON.stringify(renamed(body)), id);
  }
}

/** Moves the family's volumes to the other book. A volume that is listed there already is merged with its equal. */
function takeVolumes(service: Service, familyId: string, fromId: string, into: Book): void {
  const { db } = service;
  const volumes = volumesOf(db, familyId, fromId);
  if (volumes.length === 0) return;
  // Neither a volume nor an invented single book can become a set. Any other single book is the family's
  // own copy by now, and can.
  const isSet = into.kind === 'set' || (into.kind === 'single' && into.family_id !== null);
  const change = (volume: Book, told: Partial<Book>) => ownCopy(service, familyId, volume, told).id;
  // Other books that the family keeps in the box.
  const filed = filedIn(db, familyId, fromId);
  for (const { id } of filed) {
    patchRow(service, familyId, 'family_books', id, { set_id: isSet ? into.id : null });
  }
  if (!isSet) {
    const singles = volumes.map((volume) => change(volume, { kind: 'single', parent_id: null }));
    const others = [...singles, ...filed.map((row) => row.book_id)];
    return keepTogether(service, familyId, into, others);
  }
  if (into.kind !== 'set') updateBook(db, into.id, { kind: 'set' });
  const numberFor = freeNumbers(db, familyId, into.id);
  const there = partsOf(db, familyId, into.id);
  for (const volume of volumes) {
    const { id, title, volume_no: no } = volume;
    const at = there.findIndex(isTitled(title));
    // Each volume there is matched only once, since two of them may have the same title.
    const [same] = at < 0 ? [] : there.splice(at, 1);
    if (!same) {
      change(volume, { parent_id: into.id, volume_no: numberFor(no) });
      continue;
    }
    const row = shelfRow(db, familyId, id);
    // A gift box isn't the parent of its books. They stand in it only if their shelf rows say so.
    if (row && same.parent_id !== into.id) {
      fillRow(service, familyId, 'family_books', row.id, { set_id: into.id });
    }
    mergeBook(service, familyId, id, same.id);
  }
}

/** A book and what the family had in its box become a set of the family's own. */
function keepTogether(service: Service, familyId: string, book: Book, others: string[]): void {
  const { db } = service;
  const rows = [book.id, ...others]
    .flatMap((id) => shelfRow(db, familyId, id) ?? [])
    .filter((row) => !valuesOf(row).set_id);
  if (rows.length < 2) return;
  const set_id = newId(service);
  const title = beginning(book.title, Limits.setTitle);
  writeRow(service, familyId, 'family_sets', set_id, { title, cover_book_id: book.id });
  // Books without a place of their own stood where the box does, and stay there.
  const box = shelfRow(db, familyId, book.id);
  const location_id = box?.deleted === 0 ? valuesOf(box).location_id : null;
  for (const { id } of rows) {
    fillRow(service, familyId, 'family_books', id, { set_id, location_id });
  }
}

/**
 * Notes the barcode that was seen on the family's copy. It may differ from the book's number in the
 * catalogue, or confirm a number that a search has guessed.
 */
export function noteSeenIsbn(
  service: Service,
  familyId: string,
  bookId: string,
  isbn: string | null,
): void {
  const book = getBook(service.db, bookId);
  if (!isbn || !book) return;
  if (isAnyEdition(book) && book.isbn === isbn) {
    updateBook(service.db, bookId, { meta_source: 'openlibrary' });
  }
  if ([book.isbn, book.printed_isbn].includes(isbn)) return;
  noteFact(service, familyId, { book_id: bookId, field: 'printed_isbn', value: isbn });
}
