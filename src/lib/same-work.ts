/**
 * All but letters and digits. From Hindi to Khmer, vowels are marks and count as letters, except for
 * three signs of Hindi that people write or leave out, as in चाँद and चांद. Accents that stand alone and
 * the vowel points of Hebrew and Arabic don't count.
 */
const NOT_LETTERS = /[^\p{L}\p{N}\u0903-\u17ff]|[\p{P}\p{S}\u093c]/gu;

/** The letters and digits of a text, in lower case. */
export const lettersOf = (text: string): string =>
  text.normalize('NFKC').toLowerCase().replace(NOT_LETTERS, '');

/**
 * A key for titles: their letters and digits, since titles of one work often differ in spaces and
 * punctuation. A title without any, such as "?" or "🐶", is its own key.
 */
export const normWork = (title?: string | null): string =>
  lettersOf(title ?? '') || (title ?? '').normalize('NFKC').replace(/[\s\p{M}]/gu, '');

// "[英] 王小明 等著" and "王小明" are the same author. An ending like 文 stays if only one
// character would be left, since it then belongs to the name.
const BRACKETED = /[（([【][^）)\]】]{1,10}[）)\]】]/g;
const ROLES = /^(.{2,}?)等?[著绘文图编译撰]+$/u;

export const normAuthor = (text?: string | null): string =>
  lettersOf((text ?? '').replace(BRACKETED, '').replace(/\b(?:and|with)\b/gi, ' ')).replace(
    ROLES,
    '$1',
  );

/** Whether two results of `normAuthor` mean the same author: one contains the other. */
export const sameAuthor = (a: string, b: string): boolean =>
  a !== '' && b !== '' && (a.includes(b) || b.includes(a));

export function sameWork(
  titleA: string | null,
  authorA: string | null,
  titleB: string | null,
  authorB: string | null,
): boolean {
  const work = normWork(titleA);
  return (
    work !== '' && work === normWork(titleB) && sameAuthor(normAuthor(authorA), normAuthor(authorB))
  );
}
