/**
 * The letters and digits of a text, in lower case. Titles of one work often differ in spaces and
 * punctuation.
 */
export const normWork = (text?: string | null): string =>
  (text ?? '')
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]/gu, '');

// "[英] 王小明 等著" and "王小明" are the same author. An ending like 文 stays if only one
// character would be left, since it then belongs to the name.
const BRACKETED = /[（([【][^）)\]】]{1,10}[）)\]】]/g;
const ROLES = /^(.{2,}?)等?[著绘文图编译撰]+$/u;

export const normAuthor = (text?: string | null): string =>
  normWork((text ?? '').replace(BRACKETED, '').replace(/\b(?:and|with)\b/gi, ' ')).replace(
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
