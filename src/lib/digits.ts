/** The digits of what was typed or pasted, also the wide ones of Chinese keyboards. */
export const digitsIn = (text: string, most?: number): string =>
  text.normalize('NFKC').replace(/\D/g, '').slice(0, most);

const CODE_DIGITS = 6;

/**
 * The six digits of a code that somebody was sent, also out of a whole message with other numbers.
 */
export function sentCodeIn(text: string): string {
  const code = /(?:^|\D)(\d{3}[\s-]?\d{3})(?!\d)/.exec(text.normalize('NFKC'))?.[1];
  return digitsIn(code ?? text, CODE_DIGITS);
}
