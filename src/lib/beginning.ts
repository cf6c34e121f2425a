/** The first characters of a text; an emoji that the cut would halve is left out. */
export const beginning = (text: string, length: number): string =>
  text.slice(0, length).replace(/[\ud800-\udbff]$/, '');
