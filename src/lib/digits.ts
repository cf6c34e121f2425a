/** The digits of what is typed or pasted; Chinese keyboards have wide ones too. */
export const digitsIn = (text: string, most?: number): string =>
  text.normalize('NFKC').replace(/\D/g, '').slice(0, most);

const CODE_DIGITS = 6;

/** The code that somebody was sent, also out of the whole message, where other numbers may stand. */
export function sentCodeIn(text: string): string {
  const code = /(?:^|\D)(\d{3}[\s-]?\d{3})(?!\d)/.exec(text.normalize('NFKC'))?.[1];
  return digitsIn(code ?? text, CODE_DIGITS);
}
