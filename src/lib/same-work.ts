/** Letters and digits alone, in one case: titles of one work often differ in the rest. */
export const normWork = (text?: string | null): string =>
  (text ?? '')
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]/gu, '');

// "[英] 王小明 等著" and "王小明" are one author; a name of one character keeps its ending.
const BRACKETED = /[（([【][^）)\]】]{1,10}[）)\]】]/g;
const ROLES = /^(.{2,}?)等?[著绘文图编译撰]+$/u;

export const normAuthor = (text?: string | null): string =>
  normWork((text ?? '').replace(BRACKETED, '').replace(/\b(?:and|with)\b/gi, ' ')).replace(
    ROLES,
    '$1',
  );

/** Whether two author keys speak of one author: one names at least what the other does. */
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
