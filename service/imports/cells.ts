import { beginning } from '@/lib/beginning';
import { PENDING_TITLE } from '@/lib/book-title';
import { cleanIsbn, lastDigitOf, withoutPrice } from '@/lib/isbn';
import { bookPageEn } from '@/strings/book-page';

const LONGEST_TEXT = 300;

export type Cell = string | number | boolean | null | undefined;

export const textOf = (cell: Cell) => beginning(String(cell ?? ''), LONGEST_TEXT).trim();
/** What the app's own table in English has in place of an unknown title, also in older files. */
const UNKNOWN = [bookPageEn.badgePending, 'Identifying'];
export const titleIn = (cell: Cell) =>
  UNKNOWN.includes(textOf(cell)) ? PENDING_TITLE : textOf(cell);
/** A spreadsheet program may drop the noughts at the beginning of an ISBN. They are put back here. */
export const isbnIn = (cell: Cell) =>
  withoutPrice(textOf(cell).normalize('NFKC'))
    // A price or the number of another edition may stand behind it.
    .replace(/^.*?(?<!\d)((\d[^\p{L}\d]*){9}((\d[^\p{L}\d]*){3})?[\dx])(?![\dx]).*$/isu, '$1')
    .replace(/^\d{7,9}$/, (digits) => digits.padStart(10, '0'));

/** The ISBN in a cell, in thirteen digits, if its check digit is right. */
export function soundIsbn(cell: Cell): string | null {
  const code = cleanIsbn(isbnIn(cell)) ?? '';
  const isSound =
    /^97[89]\d{10}$/.test(code) && Number(code[12]) === lastDigitOf(code.slice(0, 12));
  return isSound ? code : null;
}
