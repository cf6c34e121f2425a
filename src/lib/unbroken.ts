/** A fact such as "8 books" fits on any line of facts if it has no more letters than this. */
const SHORT_FACT = 14;
const LONGEST_NAME = 20;

/**
 * Decides where a line of facts, such as "8 books · Ages 7–9", may break: never within a short fact
 * or hyphenated name, an age range, a date or a count, nor before a dot.
 */
export const unbroken = (text: string): string =>
  text
    .split(' · ')
    .map((fact, _, { length }) =>
      length > 1 && fact.length <= SHORT_FACT ? fact.replaceAll(' ', '\u00a0') : fact,
    )
    .join('\u00a0· ')
    .replace(/[^\s\u4e00-\u9fff]+-[^\s\u4e00-\u9fff]+/g, (name) =>
      name.length <= LONGEST_NAME ? name.replaceAll('-', '-\u2060') : name,
    )
    .replaceAll('–', '–\u2060')
    .replace(/(ages?) (?=\d)/gi, '$1\u00a0')
    .replaceAll('第 ', '第\u00a0')
    .replace(/(\d) (?=[\u4e00-\u9fff])/g, '$1\u00a0')
    .replace(/月(?=\d)|\d(?=[\u4e00-\u9fff])/g, '$&\u2060');
