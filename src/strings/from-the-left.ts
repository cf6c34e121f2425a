/** A Hebrew or Arabic letter. */
const FROM_THE_RIGHT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;
/** A text whose first letter is such a letter, such as “أحمد asked to join”. */
const BEGINS_WITH_IT = new RegExp(`^[^\\p{L}\u200e]*${FROM_THE_RIGHT.source}`, 'u');

/**
 * Phones and browsers begin a line on the side from which its first letter is read. So a Hebrew or Arabic
 * name would turn round the line that begins with it, and the age in “أحمد · 4 years” would move to the
 * other side of the name. This puts an unseen mark before such names and before each “ · ”: it counts as a
 * letter that is read from the left.
 */
export function fromTheLeft(line: string): string {
  if (!FROM_THE_RIGHT.test(line)) return line;
  const parted = line.replace(/\u200e? · /g, '\u200e · ');
  return BEGINS_WITH_IT.test(parted) ? `\u200e${parted}` : parted;
}

/** Does so in all texts that are filled in. */
export function fillFromTheLeft(texts: object): void {
  for (const [name, text] of Object.entries(texts)) {
    if (typeof text === 'object') fillFromTheLeft(text);
    if (typeof text !== 'function') continue;
    Object.assign(texts, { [name]: (...given: unknown[]) => fromTheLeft(text(...given)) });
  }
}
