/** The last digit of a barcode, calculated from the twelve before it. */
export function lastDigitOf(digits: string): number {
  const sum = [...digits].reduce((total, digit, at) => total + Number(digit) * (at % 2 ? 3 : 1), 0);
  return (10 - (sum % 10)) % 10;
}

/**
 * The numbers of all invented books begin like this. No country or publisher has such numbers, so no
 * real book does.
 */
export const INVENTED = '97999';

export const isInventedIsbn = (isbn?: string | null): boolean =>
  isbn?.startsWith(INVENTED) ?? false;

/** Whether the text is an ISBN of ten digits, with the right check digit at its end. */
function isShortIsbn(code: string): boolean {
  const values = [...code].map((sign) => (sign === 'X' ? 10 : Number(sign)));
  const sum = values.reduce((total, value, at) => total + value * (10 - at), 0);
  return /^\d{9}[\dX]$/.test(code) && sum % 11 === 0;
}

/** Beside the ISBN, some barcodes have a small second one of two or five digits, for the price. */
export const withoutPrice = (code: string): string =>
  code.replace(/^(97[89]\d{10})(\d{2}|\d{5})$/, '$1');

/**
 * The number as phones and the service keep it. Older books print ten digits, but their barcode has
 * thirteen: both must lead to the same book, so ten become thirteen.
 */
export function cleanIsbn(text: string): string | null {
  const code = withoutPrice(text.replace(/[^0-9Xx]/g, '').toUpperCase());
  // Ten digits with a typing mistake stay as they are: a new check digit would make them another book's number.
  if (!isShortIsbn(code)) return code || null;
  const digits = `978${code.slice(0, 9)}`;
  return `${digits}${lastDigitOf(digits)}`;
}
