import { REGION } from '@/constants/edition';
import { SITE_URL } from '@/constants/site';

/** How many rows a page holds, by its place in the statement. */
export const A4_ROWS = { single: 15, first: 19, middle: 27, last: 22 };

/** The last page may be left without rows: it is there for the signatures. */
export function paginate<Row>(rows: Row[]): Row[][] {
  if (rows.length <= A4_ROWS.single) return [rows];
  const pages = [rows.slice(0, A4_ROWS.first)];
  let rest = rows.slice(A4_ROWS.first);
  while (rest.length > A4_ROWS.last) {
    pages.push(rest.slice(0, A4_ROWS.middle));
    rest = rest.slice(A4_ROWS.middle);
  }
  return [...pages, rest];
}

/** Where a teacher sees the statement as it was issued. */
export const statementVerifyUrl = (token: string): string =>
  `${SITE_URL}/?rs=${encodeURIComponent(token)}${REGION === 'cn' ? '' : '&r=gl'}`;
