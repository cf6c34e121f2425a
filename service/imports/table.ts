import { read, utils } from '@e965/xlsx';

import { Refusal, type RefusalCode } from '../core/refusal';
import { type Cell, isbnIn, soundIsbn, textOf, titleIn } from './cells';
import { plainList } from './plain-list';
import { mayUnpack } from './unpack';

export const MAX_BYTES = 4 * 1024 * 1024;
const MOST_BOOKS = 10_000;
/** More rows than books are read, since some lines name no book. */
const MOST_ROWS = 2 * MOST_BOOKS;
/** How many rows are searched for the names of the columns: some tables begin with a heading. */
const HEAD_ROWS = 5;
const MOST_COLUMNS = 100;
/**
 * A table is about ten times as large once it is unpacked. One that was made to do harm is a
 * thousand times as large.
 */
const MOST_UNPACKED = 10 * MAX_BYTES;

export type Listed = { title: string; author: string; isbn: string; isRead: boolean };

/** What can be wrong with an import, such as `format`. */
type Problem<Code = RefusalCode> = Code extends `import:${infer Name}` ? Name : never;

export const refuse = (why: Problem, status = 400) => new Refusal(status, `import:${why}`);

// The Chinese names of columns may contain blanks, which spread them over the width of their cell.
const TITLE =
  /^((图?书|圖?書|[题題])\s*名|(图书|圖書)?名[称稱]|[标標][题題]|((book|buch)[ -]?)?t[iíy]t(le|el|re|[uo]l|uł)|(book( name)?|buch)$|název)/i;
/**
 * Names a column of titles only if another column is for authors or ISBNs: "Name" may also stand
 * above a list of people.
 */
const PERHAPS_TITLE = /^\P{L}*((中文|图|圖)?[书書]籍?名|[绘繪]本名|(book )?title|name$)/iu;
const AUTHOR = /^\P{L}*(作\s*者|著者|责任者|aut(h?or|eur)(e?s|en?)?\b)/iu;
const ISBN = /isbn/i;
/** 索书号 is a book's place in a library. */
const BOOK_NUMBER = /(?<!索\s*)[书書]\s*[号號]|[条條]形?[码碼]|\b(ean|barcode)/i;
const STATE =
  /^((是否)?(已[读讀]|[读讀][过過])|([阅閱][读讀])?[状狀][态態]|[阅閱][读讀]次[数數]|打卡几次|(read|gelesen|lue?s?)\b|(lese)?statu[st]|times logged)/i;
const HAS_READ =
  /^(已[读讀]|[读讀][过過完]|是|y(es)?|ja|oui|read|gelesen|lue?s?|true|wahr|[1-9]\d*|√|[✓✔]\ufe0f?)$/i;
/** Excel in a Western Windows saves each Chinese sign as a question mark. */
const LOST_TITLE = /^[\d\s]*\?[\d\s?]*$/;
/** Names a column that only says which kind of barcode was read, such as "EAN_13". */
const KIND = /t[iy]p|format|类型|類型|格式/i;
/** What the app's own table says of books that aren't at home any more. */
const HAS_LEFT = /^(已下架|removed)$/i;

/**
 * Reads a row as the names of the columns below it. `known` stays empty unless one of them is for
 * titles or numbers.
 */
function headIn(row: Cell[]) {
  // The first line of a list without such names may be "ISBN 978-0-14-032872-1". Scanners write "EAN_13"
  // beside each barcode, also that of a toy.
  const hasCode = row.some((cell) => soundIsbn(cell) || /^\d{8,13}$/.test(textOf(cell)));
  const names = hasCode ? [] : Array.from(row, textOf);
  const called = (name: RegExp) => names.flatMap((text, at) => (name.test(text) ? at : []));
  const titles = called(TITLE);
  const authors = called(AUTHOR);
  const isbns = [...called(ISBN), ...called(BOOK_NUMBER)].filter((at) => !KIND.test(names[at]));
  const others = [...isbns, ...authors];
  if (titles.length === 0 && others.length > 0) titles.push(...called(PERHAPS_TITLE));
  const known = titles.length + isbns.length > 0 ? [...titles, ...others] : [];
  return {
    title: titles[0],
    author: authors[0],
    isbns,
    states: called(STATE),
    known: known.map((at) => names[at]),
  };
}

/**
 * The row that names the most columns. A heading above it, such as "Titles of class 3", may look
 * like the name of a column as well.
 */
function headOf(rows: Cell[][]) {
  const heads = rows.slice(0, HEAD_ROWS).map((row, at) => ({ ...headIn(row), at }));
  const none = { ...headIn([]), at: 0 };
  return heads.reduce((most, head) => (head.known.length > most.known.length ? head : most), none);
}

/**
 * The two bytes of a common Chinese sign. Two letters with accents seldom look like that, except
 * among capitals, as in "AÇÃO". So pairs behind a capital are left out.
 */
const CHINESE = /(?<![A-Z])[\xb0-\xd7][\xa1-\xfe]/g;

/** Titles have none of these signs, and no capital with an accent behind a small letter, unless read in a wrong encoding. */
const UNREAL = /[\x80-\x9f‡ˆ‰\ufffd\p{Co}]|\p{Ll}(?![A-Z])\p{Lu}/gu;

/** Older programs save their texts in the encoding of their country, and Excel a .txt as UTF-16. */
function decode(bytes: Buffer): string {
  const start = bytes.toString('hex', 0, 2);
  // In UTF-16, each Latin letter or digit has a zero beside it.
  if (/^(fffe|..00)$/.test(start)) return new TextDecoder('utf-16le').decode(bytes);
  if (/^(feff|00..)$/.test(start)) return new TextDecoder('utf-16be').decode(bytes);
  const count = (signs: RegExp, text: string) => text.length - text.replace(signs, '').length;
  const [text, utf8] = [bytes.toString('latin1'), new TextDecoder().decode(bytes)];
  const foreign = count(/[\x80-\xff]/g, text);
  // A few broken letters are no sign of another encoding: programs that shorten texts may cut a
  // letter in half.
  if (count(/\ufffd/g, utf8) <= foreign / 15) return utf8;
  const isChinese = count(CHINESE, text) > foreign / 10;
  const encodings = isChinese ? ['gb18030', 'big5'] : ['windows-1252', 'macintosh'];
  const [usual, other] = encodings.map((name) =>
    // Without `stream`, Node.js 20 loses the dashes and quotation marks of Windows.
    new TextDecoder(name).decode(bytes, { stream: true }),
  );
  return count(UNREAL, other) < count(UNREAL, usual) ? other : usual;
}

const isBinary = (bytes: Buffer) => ['504b0304', 'd0cf11e0'].includes(bytes.toString('hex', 0, 4));

const SEPARATORS = ['\t', ';', ',', '|'];

/** Titles have commas, too: only the line that names the columns tells what separates them. */
function separatorIn(text: string): string | undefined {
  const lines = text.split(/[\r\n]+/, HEAD_ROWS);
  const { at, known } = headOf(lines.map((line) => line.split(/[\t;,|"]/, 3 * MOST_COLUMNS)));
  if (known.length === 0) return undefined;
  const count = (sign: string) => lines[at].split(sign).length;
  return SEPARATORS.reduce((most, sign) => (count(sign) > count(most) ? sign : most));
}

/** The rows of each sheet. */
function sheetsIn(bytes: Buffer): Cell[][][] {
  mayUnpack(MOST_UNPACKED);
  const options = { sheetRows: MOST_ROWS, dense: true, raw: true };
  const text = isBinary(bytes) ? null : decode(bytes);
  const book =
    text === null
      ? read(bytes, { ...options, type: 'buffer' })
      : read(text, { ...options, type: 'string', FS: separatorIn(text) });
  return book.SheetNames.map((name) => {
    const sheet = book.Sheets[name];
    // A chart may have a sheet of its own, which has no cells.
    if (!sheet?.['!ref']) return [];
    const range = utils.decode_range(sheet['!ref']);
    range.e.c = Math.min(range.e.c, range.s.c + MOST_COLUMNS - 1);
    return utils.sheet_to_json<Cell[]>(sheet, { header: 1, raw: true, blankrows: false, range });
  });
}

/** The books that a spreadsheet lists, by the columns that it names. */
export function readTable(bytes: Buffer): Listed[] {
  if (bytes.length === 0) throw refuse('empty');
  if (bytes.length > MAX_BYTES) throw refuse('too_big', 413);
  let sheets: Cell[][][];
  try {
    sheets = sheetsIn(bytes);
  } catch {
    throw refuse('format');
  }
  const lists = sheets
    .map((rows) => ({ ...headOf(rows), rows }))
    .filter(({ known }) => known.length > 0)
    // Other sheets may list films, or who has borrowed what. Whatever has an ISBN is a book.
    .filter(
      ({ known, isbns, rows }, _, [first]) =>
        String(known) === String(first.known) ||
        rows.some((row) => isbns.some((number) => /^97[89]/.test(isbnIn(row[number])))),
    );
  const plain = lists.length > 0 ? [] : sheets.flatMap(plainList);
  if (lists.length + plain.length === 0) throw refuse('format');
  const books = lists
    .flatMap(({ at, title, author, isbns, states, rows }) =>
      rows
        .slice(at + 1)
        .filter((row) => !states.some((state) => HAS_LEFT.test(textOf(row[state]))))
        .map((row) => ({
          title: titleIn(row[title]),
          author: textOf(row[author]),
          // Older books have their number in one column, newer ones in another.
          isbn: isbns.map((number) => isbnIn(row[number])).find((isbn) => /\d/.test(isbn)) ?? '',
          isRead: states.some((state) => HAS_READ.test(textOf(row[state]))),
        })),
    )
    .map((book) => (book.isbn && LOST_TITLE.test(book.title) ? { ...book, title: '' } : book))
    .filter((book) => book.title || book.isbn)
    .concat(plain.map((book) => ({ ...book, author: '', isRead: false })));
  if (books.length === 0) throw refuse('no_rows');
  if (books.length > MOST_BOOKS) throw refuse('too_many');
  return books;
}
