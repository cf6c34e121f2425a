/*
 * Builds a spreadsheet of one family's books in memory and returns it with two counts. Places,
 * reading logs and facts are read once for the family, so that lineOf can look up what belongs to
 * a book. The rows are then filtered and paired with their catalogue books, and lineOf turns a
 * pair into values keyed by column. Headings and lines are both laid out by COLUMNS, which keeps a
 * value under its heading.
 */
import { utils, write } from '@e965/xlsx';

import { textWidth } from '@/lib/text-width';
import { EXPORT_COLUMNS } from '@/strings/moving-books';
import { reportModalEn, reportModalZh } from '@/strings/report-modal';

import { type Book, bookFor, insightIn } from '../books/catalogue';
import { languagesOf } from '../books/facts';
import { placeOf } from '../books/place';
import { titleFor } from '../books/title-for';
import { type Db } from '../core/database';
import { liveRows, type Row, type Values, valuesOf } from '../core/rows';

type Lang = 'zh' | 'en';

type Column = keyof typeof EXPORT_COLUMNS;
const COLUMNS = Object.keys(EXPORT_COLUMNS) as Column[];
/**
 * Indexed by a row's deleted mark: 0 picks the first word, 1 the second.
 */
const STATUS = { zh: ['在架', '已下架'], en: ['On shelf', 'Removed'] };

const LANGUAGES = { zh: reportModalZh.langValues, en: reportModalEn.langValues };

const text = (value: unknown) => (typeof value === 'string' ? value : '');
const dayOf = (value: unknown) => text(value).slice(0, 10);

/** In letters. Longer titles run on, or are cut. */
const WIDEST = 40;

/** As wide as the column's longest text. */
const columnOf = (texts: (string | number)[]) => ({
  wch: 2 + Math.min(WIDEST, Math.max(...texts.map((one) => textWidth(String(one))))),
});

/** A family's books as an .xlsx file, including those that were returned, given away or lost. */
export function shelfTable(db: Db, familyId: string, lang: Lang) {
  const places = new Map(liveRows(db, familyId, 'book_locations').map((row) => [row.id, row]));
  const above = (place?: Values) => places.get(text(place?.parent_id));
  const logs = new Map<string, string[]>();
  for (const { book_id, read_at } of liveRows(db, familyId, 'reading_logs')) {
    logs.set(text(book_id), [...(logs.get(text(book_id)) ?? []), dayOf(read_at)]);
  }
  const facts = liveRows(db, familyId, 'family_book_facts');
  const readBefore = new Set(
    facts.filter(({ field }) => field === 'read_before').map(({ book_id }) => book_id),
  );
  const languageOf = languagesOf(db, familyId);
  const lineOf = (row: Row, book: Book): Record<Column, string | number> => {
    const values = valuesOf(row);
    // A removed book shows the place in its own values, while for one on the shelf placeOf
    // decides.
    const place = places.get(
      text(row.deleted ? values.location_id : placeOf(db, familyId, values)),
    );
    const photo = above(place);
    // Outermost first: a shelf in a case in a study gives "Study · Case · Shelf". Levels without a
    // name are dropped when these are joined.
    const where = [above(photo), photo, place].map((one) => text(one?.name));
    const isLender = place?.kind === 'lender';
    // Days written year first sort by date as plain text, so the last one is the latest. Two
    // readings on one day stay two.
    const days = (logs.get(book.id) ?? []).sort();
    const language = languageOf(book, insightIn(book));
    return {
      title: titleFor(lang, book),
      author: book.author ?? '',
      publisher: book.publisher ?? '',
      isbn: book.isbn ?? '',
      language: language ? LANGUAGES[lang][language] : '',
      status: STATUS[lang][row.deleted],
      lender: isLender ? text(place?.name) : '',
      place: isLender ? '' : where.filter(Boolean).join(' · '),
      added: dayOf(values.created_at),
      // If a book was read before an import, nobody knows how often, so a "✓" stands here. When this
      // table is imported, that means that the book was read.
      readings: days.length || (readBefore.has(book.id) ? '✓' : ''),
      lastRead: days.at(-1) ?? '',
    };
  };
  // Books on the shelf come first. A removed row is listed only if it has an away_reason.
  const rows = db
    .all<Row>(
      `SELECT * FROM rows WHERE family_id = ? AND tab = 'family_books' ORDER BY deleted, rev`,
      familyId,
    )
    .filter((row) => !row.deleted || valuesOf(row).away_reason);
  // A row whose book isn't found drops out here, from the file and from the counts.
  const books = rows.flatMap((row) => {
    const book = bookFor(db, familyId, row.book_id ?? '');
    return book ? [{ row, book }] : [];
  });
  const heads = COLUMNS.map((column) => EXPORT_COLUMNS[column][lang]);
  const lines = books.map(({ row, book }) => {
    const line = lineOf(row, book);
    return COLUMNS.map((column) => line[column]);
  });
  const sheet = utils.aoa_to_sheet([heads, ...lines]);
  // The heading is measured too, so there is a text even without books. A longest text of 10 gives
  // a width of 12, one of 55 gives 42.
  sheet['!cols'] = heads.map((head, at) => columnOf([head, ...lines.map((line) => line[at])]));
  const table = utils.book_new();
  utils.book_append_sheet(table, sheet, 'Wrenfold');
  const file: Buffer = write(table, { bookType: 'xlsx', type: 'buffer' });
  // Of a set, the volumes count as books, but not the set itself.
  const count = (deleted: number) =>
    books.filter(({ row, book }) => row.deleted === deleted && book.kind !== 'set').length;
  // A set still has its line in the file, so the counts can add up to less than the lines.
  return { file, shelf: count(0), away: count(1) };
}
