import { read, utils } from '@e965/xlsx';

import { beginning } from '@/lib/beginning';

import { Refusal } from '../core/refusal';
import { mayUnpack } from './unpack';

export const MAX_BYTES = 4 * 1024 * 1024;
const MOST_ROWS = 10_000;
/** Some tables begin with a line about themselves. */
const HEAD_ROWS = 5;
const MOST_COLUMNS = 100;
const LONGEST_TEXT = 300;
/** Texts shrink to a tenth in an archive; what was made to do harm, to a thousandth. */
const MOST_UNPACKED = 10 * MAX_BYTES;

export type Listed = { title: string; author: string; isbn: string; isRead: boolean };

export const refuse = (why: string, status = 400) => new Refusal(status, `import:${why}`);

type Cell = string | number | boolean | null | undefined;

const textOf = (cell: Cell) => beginning(String(cell ?? ''), LONGEST_TEXT).trim();
/** A table program takes an ISBN for a number, and drops the noughts that it begins with. */
const isbnIn = (cell: Cell) =>
  typeof cell === 'number' ? String(cell).padStart(10, '0') : textOf(cell).normalize('NFKC');

const TITLE = /^(书名|title|标题|名称)/i;
const AUTHOR = /^(作者|著者|authors?\b)/i;
const ISBN = /isbn|书号|条码/i;
const READ = /^(已读|读过|阅读状态|read\b)/i;
const HAS_READ = /^(已读|读过|读完|是|yes|read|true|1|√|✓)$/i;

/** Older programs save their texts in the Chinese encoding, and Excel a .txt as UTF-16. */
function decode(bytes: Buffer): string {
  if (bytes.toString('hex', 0, 2) === 'fffe') return new TextDecoder('utf-16le').decode(bytes);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder('gb18030').decode(bytes);
  }
}

const isBinary = (bytes: Buffer) => ['504b0304', 'd0cf11e0'].includes(bytes.toString('hex', 0, 4));

const SEPARATORS = ['\t', ';', ',', '|'];

/** Titles have commas, too: only the line that names the columns tells what separates them. */
function separatorIn(text: string): string | undefined {
  const names = text
    .split(/[\r\n]+/, HEAD_ROWS)
    .find((line) => line.split(/[\t;,|"]/).some((name) => TITLE.test(name) || ISBN.test(name)));
  if (!names) return undefined;
  const count = (sign: string) => names.split(sign).length;
  return SEPARATORS.reduce((most, sign) => (count(sign) > count(most) ? sign : most));
}

function rowsIn(bytes: Buffer): Cell[][] {
  mayUnpack(MOST_UNPACKED);
  const options = { sheets: 0, sheetRows: HEAD_ROWS + MOST_ROWS + 1, dense: true, raw: true };
  const text = isBinary(bytes) ? null : decode(bytes);
  const book =
    text === null
      ? read(bytes, { ...options, type: 'buffer' })
      : read(text, { ...options, type: 'string', FS: separatorIn(text) });
  const sheet = book.Sheets[book.SheetNames[0]];
  const range = utils.decode_range(sheet['!ref']!);
  range.e.c = Math.min(range.e.c, range.s.c + MOST_COLUMNS - 1);
  return utils.sheet_to_json<Cell[]>(sheet, { header: 1, raw: true, blankrows: false, range });
}

/** The books that a spreadsheet lists, by the columns that it names. */
export function readTable(bytes: Buffer): Listed[] {
  if (bytes.length === 0) throw refuse('empty');
  if (bytes.length > MAX_BYTES) throw refuse('too_big', 413);
  let rows: Cell[][];
  try {
    rows = rowsIn(bytes);
  } catch {
    throw refuse('format');
  }
  const columnsIn = (row: Cell[], name: RegExp) =>
    Array.from(row, textOf).flatMap((cell, at) => (name.test(cell) ? at : []));
  const top = rows
    .slice(0, HEAD_ROWS)
    .findIndex((row) => [TITLE, ISBN].some((name) => columnsIn(row, name).length > 0));
  if (top < 0) throw refuse('format');
  const [[title], [author], isbns, [isRead]] = [TITLE, AUTHOR, ISBN, READ].map((name) =>
    columnsIn(rows[top], name),
  );
  const books = rows
    .slice(top + 1)
    .map((row) => ({
      title: textOf(row[title]),
      author: textOf(row[author]),
      // Older books have their number in one column, newer ones in another.
      isbn: isbns.map((at) => isbnIn(row[at])).find((isbn) => /\d/.test(isbn)) ?? '',
      isRead: HAS_READ.test(textOf(row[isRead])),
    }))
    .filter((book) => book.title || book.isbn);
  if (books.length === 0) throw refuse('no_rows');
  if (books.length > MOST_ROWS) throw refuse('too_many');
  return books;
}
