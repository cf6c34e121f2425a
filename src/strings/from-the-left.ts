/** A text whose first letter is Hebrew or Arabic, such as “أحمد asked to join”. */
const FROM_THE_RIGHT = /^[^\p{L}\u200e]*[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/u;

/**
 * Phones and browsers begin a line on the side from which its first letter is read. So a Hebrew or Arabic
 * name would turn round the line that begins with it. This puts an unseen mark before such names: it
 * counts as a letter that is read from the left.
 */
export const fromTheLeft = (line: string): string =>
  FROM_THE_RIGHT.test(line) ? `\u200e${line}` : line;

/** Does so in all texts that are filled in. */
export function fillFromTheLeft(texts: object): void {
  for (const [name, text] of Object.entries(texts)) {
    if (typeof text === 'object') fillFromTheLeft(text);
    if (typeof text !== 'function') continue;
    Object.assign(texts, { [name]: (...given: unknown[]) => fromTheLeft(text(...given)) });
  }
}
