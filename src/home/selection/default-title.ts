/**
 * Finds a name that the books of a set share. A common series wins; with two or more books the
 * beginning of the titles comes next, then their ending, and a common author is the last resort.
 * Endings go through the same functions as beginnings, on titles turned backwards, and the result
 * is turned round again. An empty string means that a step found nothing, so the next one is
 * tried.
 */
interface NamedBook {
  title: string;
  series: string | null;
  author: string | null;
}

const EDGE = /[\s·•・:：,，.。、\-–—_~～|/\\()（）[\]［］【】《》〈〉「」『』#＃]/u;
const COUNTER = /[册本集卷辑]/u;
const WORD = /[A-Za-z0-9]/;

const isEdge = (sign: string | undefined) => sign !== undefined && EDGE.test(sign);
const isEdgeOrDigit = (sign: string | undefined) => isEdge(sign) || /[0-9]/.test(sign ?? '');
const isWord = (sign: string | undefined) => sign !== undefined && WORD.test(sign);

/** What many books begin with, whatever they are about. */
const SAYS_NOTHING = new Set([
  'the',
  'a',
  'an',
  'my',
  'i',
  '我的',
  '我',
  '小',
  '小小',
  '一个',
  '一只',
]);

/** The characters of a title, the last one first where the endings are compared. */
type Signs = string[];

function commonStart(titles: Signs[]): Signs {
  const [first = [], ...others] = titles;
  const end = first.findIndex((sign, at) => others.some((title) => title[at] !== sign));
  const common = end < 0 ? first : first.slice(0, end);
  // "Sam Cats" and "Sam Cars" share "Sam Ca", which breaks off inside a word, so it goes back to
  // the last space and leaves "Sam". Without a space nothing is left.
  const isCut = isWord(common.at(-1)) && titles.some((title) => isWord(title[common.length]));
  return isCut ? common.slice(0, Math.max(0, common.lastIndexOf(' '))) : common;
}

/** Drops a volume's number: "…… 第 3 册", "… 2". */
function withoutCount(signs: Signs): Signs {
  // A counter is dropped only after a digit or an edge sign, or when it stands alone: "3 集" goes
  // entirely, but "全集" stays whole. At 0 no test matches, which ends the loop.
  let end = signs.length;
  for (;;) {
    if (isEdgeOrDigit(signs[end - 1])) end -= 1;
    else if (signs[end - 1] === '第') end -= 1;
    else if (COUNTER.test(signs[end - 1] ?? '') && (end === 1 || isEdgeOrDigit(signs[end - 2]))) {
      end -= 1;
    } else return signs.slice(0, end);
  }
}

function withoutLeadingEdge(signs: Signs): Signs {
  const start = signs.findIndex((sign) => !isEdge(sign));
  return start < 0 ? [] : signs.slice(start);
}

const shared = (titles: Signs[]): Signs => withoutCount(withoutLeadingEdge(commonStart(titles)));

function usable(signs: Signs): string {
  const name = signs.join('').trim();
  return [...name].length >= 2 && !SAYS_NOTHING.has(name.toLowerCase()) ? name : '';
}

function commonField(books: NamedBook[], field: 'series' | 'author'): string {
  // A missing value counts as '', so a single book without a series rules the series out.
  const [first = '', ...others] = books.map((book) => (book[field] ?? '').trim());
  return others.every((value) => value === first) ? first : '';
}

/** A name for a set of these books, from what they have in common; empty if there is nothing. */
export function defaultSetTitle(books: NamedBook[]): string {
  const series = commonField(books, 'series');
  if (series) return series;
  if (books.length > 1) {
    // NFKC makes full-width letters and digits equal to plain ones. Spreading splits by code
    // point, so reversing a title can't tear a surrogate pair apart.
    const titles = books.map(({ title }) => [...title.normalize('NFKC').trim()]);
    const backwards = titles.map((title) => [...title].reverse());
    const name = usable(shared(titles)) || usable(shared(backwards).reverse());
    if (name) return name;
  }
  return commonField(books, 'author');
}
