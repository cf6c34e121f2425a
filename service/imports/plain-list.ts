import { type Cell, isbnIn, soundIsbn, textOf } from './cells';

/** Several ISBNs may stand in one line, with nothing but blanks between them. */
const ISBNS = /97[89](?:[ -]?\d){10}/g;
/**
 * What scanners write beside ISBNs: prices, counts, dates such as 20260102, and the second barcode of
 * Japanese books.
 */
const BESIDE = /^(\d{0,5}|20\d\d[01]\d[0-3]\d|19[12]\d{10})$/;

/** Also an ISBN that was misread, or the barcode of a toy. */
const isNumber = (text: string) => /\d{8}/.test(text);

const hasTime = (text: string) => /\d:\d\d(?!\d)/.test(text);

/**
 * The ISBNs in a row. Scanners write the date and time beside each number, and their digits may look
 * like an ISBN of ten digits. So these count neither beside a barcode nor in a cell with a time.
 */
function isbnsIn(texts: string[]): string[] {
  const row = texts.join('\t');
  const short = /\d{12}/.test(row) ? [] : texts.filter((text) => !hasTime(text));
  const codes = row.match(ISBNS) ?? short;
  return codes.flatMap((code) => soundIsbn(code) ?? []);
}

/**
 * Reads a list that doesn't name its columns: ISBNs one a line, perhaps with a count or the time, as
 * scanners write them. Empty if the rows are something else, or have titles as well: to bring these
 * in, too, the columns need names.
 */
export function plainList(rows: Cell[][]): { title: string; isbn: string }[] {
  const lines = rows
    .map((row) => row.map(textOf).filter((text) => !BESIDE.test(text)))
    .filter((texts) => texts.length > 0)
    .map((texts) => ({ texts, isbns: isbnsIn(texts) }));
  const numbered = lines.filter(({ isbns }) => isbns.length > 0);
  const words = new Set(numbered.map(({ texts }) => texts.join(' ').replace(/\P{L}+/gu, ' ')));
  const hasTitles = words.size > Math.max(2, numbered.length / 2);
  if (numbered.length === 0 || numbered.length < lines.length / 2 || hasTitles) return [];

  // Whatever stands above the first number is a heading.
  const first = lines.findIndex(({ texts, isbns }) => isbns.length > 0 || texts.some(isNumber));
  const books = lines.slice(first).flatMap(({ texts, isbns }) => {
    if (isbns.length > 0) return isbns.map((isbn) => ({ title: '', isbn }));
    const number = texts.find(isNumber);
    return number ? { title: '', isbn: isbnIn(number) } : { title: texts[0], isbn: '' };
  });
  // Scanners easily read a book twice.
  return [...new Map(books.map((book) => [book.isbn || book.title, book])).values()];
}
