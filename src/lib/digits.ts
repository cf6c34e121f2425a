const isDigit = (code: number) => /\p{Nd}/u.test(String.fromCodePoint(code));

/**
 * Writes digits as 0 to 9, also Arabic or Hindi ones and the wide ones of Chinese and Japanese
 * keyboards. In Unicode, the ten digits of a script stand one after another.
 */
export const plainDigits = (text: string): string =>
  text.normalize('NFKC').replace(/(?![0-9])\p{Nd}/gu, (digit) => {
    let value = 0;
    while (isDigit(digit.codePointAt(0)! - value - 1)) value += 1;
    return String(value);
  });

/** The digits of what was typed or pasted. */
export const digitsIn = (text: string, most?: number): string =>
  plainDigits(text).replace(/\D/g, '').slice(0, most);

const CODE_DIGITS = 6;

/**
 * The six digits of a code that somebody was sent, also out of a whole message with other numbers.
 */
export function sentCodeIn(text: string): string {
  const code = /(?:^|\D)(\d{3}[\s-]?\d{3})(?!\d)/.exec(plainDigits(text))?.[1];
  return digitsIn(code ?? text, CODE_DIGITS);
}
