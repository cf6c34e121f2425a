/** No line ends within ages from 5 to 9, after a number without what it counts, or before a dot. */
export const unbroken = (text: string): string =>
  text
    .replaceAll('–', '–\u2060')
    .replaceAll(' ·', '\u00a0·')
    .replace(/(\d) (?=[\u4e00-\u9fff])/g, '$1\u00a0')
    .replace(/(\d)(?=[\u4e00-\u9fff])/g, '$1\u2060');
