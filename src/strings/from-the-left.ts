/** A text whose first letter is Hebrew or Arabic, such as “أحمد asked to join”. */
const FROM_THE_RIGHT = /^[^\p{L}\u200e]*[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/u;

/**
 * Phones and browsers begin a line on the side from which its first letter is read. So a Hebrew or Arabic
 * name would turn round the sentence that begins with it. This puts an unseen mark before such names, in
 * all texts that are filled in: it counts as a letter that is read from the left.
 */
export function fromTheLeft(texts: object): void {
  for (const [name, text] of Object.entries(texts)) {
    if (typeof text === 'object') fromTheLeft(text);
    if (typeof text !== 'function') continue;
    const fill = (...given: unknown[]) => {
      const filled = text(...given);
      return FROM_THE_RIGHT.test(filled) ? `\u200e${filled}` : filled;
    };
    Object.assign(texts, { [name]: fill });
  }
}
