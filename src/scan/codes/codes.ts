import { type BarcodeType } from '@/platform/camera';

/** A code that is read again so soon has stayed in view. */
export const SAME_CODE_MS = 2500;

/** The kinds of barcode that the scanner looks for on camera pages. */
export const BOOK_BARCODE_TYPES: readonly BarcodeType[] = ['ean13', 'ean8', 'code128'];

/** Whether the code is an EAN-8 or EAN-13 with the right check digit. */
export function isValidEan(code: string): boolean {
  if (!/^(\d{8}|\d{13})$/.test(code)) return false;
  const digits = [...code].reverse().map(Number);
  const sum = digits.reduce((total, digit, at) => total + digit * (at % 2 === 0 ? 1 : 3), 0);
  return sum % 10 === 0;
}

/** An ISBN by its looks, or the ISSN of a periodical. */
export const isBookishCode = (code: string): boolean => /^97[789]\d{10}$/.test(code);

/** Japanese books have a second barcode under the ISBN, which tells their kind and price. */
const isPriceCode = (code: string): boolean => /^19[12]\d{10}$/.test(code);

/** `book` codes can stand for a book, `notBook` codes can't, and `qr` may be a link of the app. */
export type CodeClass = 'book' | 'notBook' | 'qr';

export function classifyCode(data: string, type: unknown): CodeClass {
  const kind = String(type).toLowerCase();
  const isCode128 = kind.includes('128');
  if (kind.includes('qr') || (!isCode128 && !/^\d+$/.test(data))) return 'qr';
  if (!isValidEan(data) || isPriceCode(data)) return 'notBook';
  // Parcels carry Code 128 too, so in that code only an ISBN or ISSN names a book.
  return !isCode128 || isBookishCode(data) ? 'book' : 'notBook';
}
