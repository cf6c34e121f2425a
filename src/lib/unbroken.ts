/** No line ends within ages from 5 to 9, within a date or a count, or before a dot. */
export const unbroken = (text: string): string =>
  text
    .replaceAll('–', '–\u2060')
    .replaceAll(' ·', '\u00a0·')
    .replaceAll('第 ', '第\u00a0')
    .replace(/(\d) (?=[\u4e00-\u9fff])/g, '$1\u00a0')
    .replace(/月(?=\d)|\d(?=[\u4e00-\u9fff])/g, '$&\u2060');
