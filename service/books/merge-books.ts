import { Limits } from '@/constants/limits';
import { beginning } from '@/lib/beginning';

import { fillRow, nextRev, patchRow, type Row, valuesOf, writeRow } from '../core/rows';
import { newId, type Service } from '../core/service';
import { type Book, getBook, insertBook, isNameless, makeKnown, updateBook } from './catalogue';
import { askForEvaluation } from './evaluation/evaluation';
import { noteFact } from './facts';
import { isTitled } from './same-title';
import { freeNumbers, partsOf, volumesOf } from './set-parts';
import { filedIn, joinShelfRows, shelfRow } from './shelf';

const PRINTED = [
  'cover_url',
  'author',
  'publisher',
  'translator',
  'pages',
  'price',
  'pubdate',
  'producer',
] as const;

/** Others go on with the book; this family knows it under the other id from now on, and its phones hear of that. */
const RENAME = `REPLACE INTO book_aliases (family_id, client_id, book_id, rev) VALUES (?, ?, ?, ?)`;

/** A family's book turns out to be another one, which takes over all that the family has of it. */
export function mergeBook(
  service: Service,
  familyId: string,
  fromId: string,
  intoId: string,
): void {
  const { db } = service;
  const from = getBook(db, fromId)!;
  makeKnown(db, familyId, intoId);
  const rows = db.all<Row>(
    'SELECT * FROM rows WHERE family_id = ? AND book_id = ?',
    familyId,
    fromId,
  );
  for (const row of rows) {
    // A book has one place on the shelf.
    const stays = row.tab === 'family_books' && shelfRow(db, familyId, intoId);
    const deleted = row.deleted === 1 || Boolean(stays);
    const values = { ...valuesOf(row), book_id: stays ? fromId : intoId };
    if (stays) joinShelfRows(service, familyId, stays, row);
    writeRow(service, familyId, row.tab, row.id, values, { deleted, hidden: row.hidden === 1 });
  }
  nameAlike(service, familyId, fromId, intoId);
  if (from.family_id === null) {
    const aliases = 'UPDATE book_aliases SET book_id = ? WHERE book_id = ? AND family_id = ?';
    db.run(aliases, intoId, fromId, familyId);
    db.run('DELETE FROM known_books WHERE family_id = ? AND book_id = ?', familyId, fromId);
    db.run(RENAME, familyId, fromId, intoId, nextRev(db));
  } else {
    db.run('UPDATE book_aliases SET book_id = ? WHERE book_id = ?', intoId, fromId);
    const merged = 'UPDATE books SET merged_into = ?1 WHERE id = ?2 OR merged_into = ?2';
    db.run(merged, intoId, fromId);
    db.run('INSERT INTO book_tombstones VALUES (?, ?)', nextRev(db), fromId);
  }

  takePrinted(service, from, getBook(db, intoId)!);
  notePrintedIsbn(service, familyId, intoId, from.isbn);
  takeVolumes(service, familyId, fromId, getBook(db, intoId)!);
  if (from.ai_status === 'pending' && !isNameless(from)) askForEvaluation(service, intoId);
}

/**
 * The family goes on with a copy of its own, which it may change. Everybody else keeps the book as it is: a
 * phone may show it that has yet to put it on the shelf.
 */
export function ownCopy(
  service: Service,
  family_id: string,
  { id, ...told }: Book,
  change: Partial<Book> = {},
): Book {
  const own = insertBook(service, { ...told, ...change, family_id });
  mergeBook(service, family_id, id, own.id);
  if (told.ai_status === 'pending') askForEvaluation(service, own.id);
  return getBook(service.db, own.id)!;
}

/** What the other book lacks. What a family has typed in is for its own books. */
function takePrinted({ db }: Service, from: Book, into: Book): void {
  if (from.family_id && !into.family_id) return;
  // With its number, everybody's volume would be a second answer to who has the single book.
  const names = into.family_id ? (['isbn', ...PRINTED] as const) : PRINTED;
  const lacking = names.filter((name) => into[name] === null && from[name] !== null);
  if (lacking.length === 0) return;
  updateBook(db, into.id, Object.fromEntries(lacking.map((name) => [name, from[name]])));
}

/** Plans, and sets with a cover of their own, name books among other things. */
function nameAlike(service: Service, familyId: string, fromId: string, intoId: string): void {
  const naming = `SELECT * FROM rows
    WHERE family_id = ? AND tab IN ('plans', 'family_sets') AND deleted = 0 AND instr(data, ?)`;
  for (const row of service.db.all<Row>(naming, familyId, fromId)) {
    const values = valuesOf({ data: row.data.replaceAll(fromId, intoId) });
    patchRow(service, familyId, row.tab, row.id, values);
  }
}

/** What the family has listed in its box comes along, each volume into the same one that is there already. */
function takeVolumes(service: Service, familyId: string, fromId: string, into: Book): void {
  const { db } = service;
  const volumes = volumesOf(db, familyId, fromId);
  if (volumes.length === 0) return;
  // What others have as one book, or may find as one later, becomes no set.
  const isSet = into.kind === 'set' || (into.kind === 'single' && into.family_id !== null);
  const change = (volume: Book, told: Partial<Book>): string => {
    if (!volume.family_id) return ownCopy(service, familyId, volume, told).id;
    updateBook(db, volume.id, told);
    return volume.id;
  };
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
    // Volumes may be called alike.
    const [same] = at < 0 ? [] : there.splice(at, 1);
    if (!same) {
      change(volume, { parent_id: into.id, volume_no: numberFor(no) });
      continue;
    }
    const row = shelfRow(db, familyId, id);
    // The books of a gift box are in it only where they are filed there.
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
  // They stood where the box does.
  const box = shelfRow(db, familyId, book.id);
  const location_id = box?.deleted === 0 ? valuesOf(box).location_id : null;
  for (const { id } of rows) {
    fillRow(service, familyId, 'family_books', id, { set_id, location_id });
  }
}

/** The family's copy carries a barcode that is not the catalogue's for this book. */
export function notePrintedIsbn(
  service: Service,
  familyId: string,
  bookId: string,
  isbn: string | null,
): void {
  const book = getBook(service.db, bookId);
  if (!isbn || !book || [book.isbn, book.printed_isbn].includes(isbn)) return;
  noteFact(service, familyId, { book_id: bookId, field: 'printed_isbn', value: isbn });
}
