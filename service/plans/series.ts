import { type Book } from '../books/catalogue';

export type Part = {
  book: Pick<Book, 'id' | 'pages' | 'parent_id' | 'volume_no' | 'series' | 'series_no'>;
};

const isVolume = ({ book }: Part) => !!book.parent_id && !!book.volume_no;

/** The set that a book belongs to, else its series. */
export const wholeOf = (one: Part) => (isVolume(one) ? one.book.parent_id : one.book.series);

/**
 * The place of a book in its set and in its series. Where it has both, the set says what comes before it,
 * and the series what comes after the set.
 */
function placesOf({ book }: Part) {
  const { id, parent_id, volume_no, series, series_no } = book;
  const places = [
    { id, whole: parent_id, no: volume_no },
    { id, whole: series, no: series_no },
  ];
  return places
    .flatMap(({ whole, no, ...place }) => (whole && no ? { ...place, whole, no } : []))
    .map((place, at) => ({ ...place, isFirst: at === 0 }));
}

/**
 * For each part of a set or a series, the part that comes before it among these books. If the
 * family has that part twice, it has several ids.
 */
export function partsBefore(books: Part[]): Map<string, string[]> {
  const before = new Map<string, string[]>();
  const latest = new Map<string, { no: number; ids: string[]; before: string[] }>();
  for (const { id, whole, no, isFirst } of books.flatMap(placesOf).sort((a, b) => a.no - b.no)) {
    const last = latest.get(whole);
    const here = last?.no === no ? last : { no, ids: [], before: last?.ids ?? [] };
    here.ids.push(id);
    latest.set(whole, here);
    if (isFirst) before.set(id, here.before);
  }
  return before;
}

/** The parts that the child should read before this one, the nearest first. */
export function unreadBefore(
  { book }: Part,
  before: ReadonlyMap<string, string[]>,
  read: { has(id: string): boolean },
): string[][] {
  const unread: string[][] = [];
  let parts = before.get(book.id) ?? [];
  while (parts.length > 0 && !parts.some((id) => read.has(id))) {
    unread.push(parts);
    parts = before.get(parts[0]!) ?? [];
  }
  return unread;
}
