/*
 * Brings the stored books and the official lists in line with the catalogue in the code, and can
 * be run again on a filled database. Each entry is turned into column values, which either update
 * the book with the same derived id or insert a new one. The lists follow in the same transaction,
 * and list rows that this run didn't ask for are marked as deleted. Whether invented books are on
 * offer decides whose books the entries become and which lists are written.
 */
import { ENTRIES, idOf, insightOf, isbnOf } from '../catalogue/books';
import { type Entry } from '../catalogue/entry';
import { officialLists } from '../catalogue/lists';
import { type Db } from '../core/database';
import { EVERYBODY, getRow, type Row, type Values, valuesOf, writeRow } from '../core/rows';
import { type Service } from '../core/service';
import {
  type Book,
  getBook,
  GUESTS,
  insertBook,
  insightIn,
  makeKnown,
  updateBook,
} from './catalogue';
import { offered, offersInvented } from './offered';
import { warningsIn, withWarnings } from './warnings';

/**
 * An unread entry keeps its evaluation in `waiting`, with `insight` null and the status 'none'.
 * Otherwise the text goes straight into `insight` with the status 'done', or 'none' if there is no
 * text.
 */
const columns = (entry: Entry) => {
  const insight = insightOf(entry);
  const text = insight && JSON.stringify(insight);
  return {
    isbn: isbnOf(entry),
    title: entry.title,
    author: entry.author,
    publisher: entry.publisher,
    translator: entry.translator ?? null,
    cover_url: `/covers/${entry.key}.webp`,
    meta_source: 'catalog',
    insight: entry.unread ? null : text,
    waiting: entry.unread ? text : null,
    ai_status: entry.unread || !text ? 'none' : 'done',
    kind: entry.kind ?? (entry.set ? 'volume' : 'single'),
    parent_id: entry.set ? idOf(entry.set[0]) : null,
    volume_no: entry.set?.[1] ?? null,
    text_form: entry.lang === 'wordless' ? 'wordless' : 'printed',
    pages: entry.pages,
    price: entry.price,
    pubdate: entry.published,
    audience: entry.audience ?? 'kids',
    series: entry.series?.[0] ?? null,
    series_no: entry.series?.[1] ?? null,
    work: entry.work ?? null,
    levels: entry.printedLevels
      ? JSON.stringify(entry.printedLevels.map((level) => ({ ...level, origin: 'publisher' })))
      : null,
  };
};

/** Puts the warnings of parents into a new evaluation, which would otherwise replace them. */
function takeOver(insight: string | null, before: string | null): string | null {
  if (!insight || !before) return insight;
  return JSON.stringify(withWarnings(JSON.parse(insight), warningsIn(JSON.parse(before))));
}

/** Brings a stored book in line with its entry in the catalogue, which may have been rewritten. */
function renew(db: Db, book: Book, entry: Entry, family_id: string | null): void {
  // Notes in the stored evaluation count as a check, so the entry's `unchecked` is dropped before
  // the columns are worked out.
  const isChecked = !!insightIn(book)?.content_notes;
  const {
    insight: evaluation,
    waiting,
    ai_status,
    ...written
  } = columns(isChecked ? { ...entry, unchecked: undefined } : entry);
  const insight = takeOver(evaluation, book.insight);
  // An unread entry whose book is already 'done' has had its evaluation released. The new text
  // then goes into `insight`, while the stored `waiting` and `ai_status` are left out of the
  // update; otherwise the book would fall back to 'none'.
  const asked = entry.unread && book.ai_status === 'done';
  const wanted: Partial<Book> = asked
    ? { ...written, family_id, insight: waiting }
    : { ...written, family_id, insight, waiting, ai_status };
  const names = Object.keys(wanted) as (keyof Book)[];
  // Evaluations and levels are compared as JSON text, so a mere change in the order of their keys
  // counts as a change.
  if (names.some((name) => wanted[name] !== book[name])) updateBook(db, book.id, wanted);
}

/** Brings the catalogue and the service's own book lists into the database. */
export function fillCatalogue(service: Service): void {
  const { db } = service;
  const isOffered = offersInvented(service);
  const family_id = isOffered ? null : GUESTS;
  db.transaction(() => {
    // Has to run before writeLists, which marks the books of the lists still on offer as known
    // again.
    if (!isOffered) db.run('DELETE FROM known_books WHERE family_id = ?', EVERYBODY);
    for (const entry of ENTRIES) {
      const id = idOf(entry.key);
      const book = getBook(db, id);
      if (book) renew(db, book, entry, family_id);
      else insertBook(service, { id, ...columns(entry), family_id });
    }
    writeLists(service);
  });
}

/**
 * Writes the service's own book lists. Rows that haven't changed are left alone, since each write
 * sends a row to all phones again.
 */
function writeLists(service: Service): void {
  const { db } = service;
  const wanted = new Set<string>();
  const write = (tab: string, id: string, values: Values) => {
    wanted.add(id);
    const row = getRow(db, EVERYBODY, tab, id);
    // A missing or deleted row counts as empty, so it differs from the wanted values and is
    // written anew.
    const stored = row?.deleted === 0 ? valuesOf(row) : {};
    // Spreading the stored values first keeps their key order and any further fields, so equal
    // values give equal JSON.
    const now = { ...stored, ...values };
    if (JSON.stringify(now) !== JSON.stringify(stored)) writeRow(service, EVERYBODY, tab, id, now);
  };
  offered(service, officialLists).forEach((list, at) => {
    const listId = idOf(`list:${list.key}`);
    write('book_lists', listId, {
      kind: 'official',
      title: { zh: list.title[0], en: list.title[1] },
      description: { zh: list.about[0], en: list.about[1] },
      age_min_months: list.months[0],
      age_max_months: list.months[1],
      origin: list.origin,
      tags: list.tags,
      sort_key: at,
    });
    // The list's key is part of the item's id, so a book may stand in several lists. Positions run
    // 1000, 2000, 3000.
    list.books.forEach(([key, ...why], position) => {
      write('book_list_items', idOf(`list:${list.key}:${key}`), {
        list_id: listId,
        book_id: idOf(key),
        note: { zh: why[0], en: why[1] },
        position: (position + 1) * 1000,
      });
      makeKnown(db, EVERYBODY, idOf(key));
    });
  });
  // This isn't limited to the two list tables: any live row under EVERYBODY that didn't go through
  // `write` is deleted. Rows already deleted are skipped, so they aren't sent again.
  const all = 'SELECT * FROM rows WHERE family_id = ? AND deleted = 0';
  for (const row of db.all<Row>(all, EVERYBODY)) {
    if (wanted.has(row.id)) continue;
    writeRow(service, EVERYBODY, row.tab, row.id, valuesOf(row), { deleted: true });
  }
}
