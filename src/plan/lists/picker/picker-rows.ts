/*
 * Turns the picker's data into one flat list of typed rows, and tells from the row types alone
 * where each row begins. `browseRows` lays out the groups while nothing is searched for,
 * `searchRows` lays out the results of a search, and both return placeholder rows while their data
 * is undefined. The functions keep no state: folding, waiting and the texts all come in as
 * arguments. `pickMeta` words the line about one book from the ids that are already on the list.
 */
import { type PickableBook, type PickableGroups } from '@/store/book-picker';
import { type UiStrings } from '@/strings';

/**
 * Up to this many wished books are only shown side by side. With more, the user can unfold them
 * into rows.
 */
const STRIP_BOOKS = 6;

export type PickerRow = { key: string } & (
  | {
      type: 'head';
      label: string;
      count?: number;
      busy?: boolean;
      /** The text of the link that folds and unfolds the wishes. */
      link?: string;
      note?: string;
    }
  | { type: 'strip'; books: PickableBook[] }
  | { type: 'book'; book: PickableBook }
  | { type: 'skelHead' | 'skeleton' | 'skelSummary' }
  | { type: 'summary'; lead: string; count: number; tail: string }
  | { type: 'nomatch'; query: string }
  | { type: 'more' | 'empty'; text: string }
);

/**
 * `rowOffsets` adds up these numbers and measures nothing, so a row drawn at another height would
 * no longer fit its offset. The `Record` type makes a new kind of row fail to compile until it has
 * a height here.
 */
export const ROW_HEIGHT: Record<PickerRow['type'], number> = {
  head: 46,
  strip: 126,
  book: 86,
  skelHead: 46,
  skeleton: 86,
  skelSummary: 36,
  summary: 36,
  nomatch: 120,
  more: 46,
  empty: 120,
};

/** Where each row begins. */
export function rowOffsets(rows: readonly PickerRow[], top: number): number[] {
  const offsets: number[] = [];
  // With `top` 10, a head and two books begin at 10, 56 and 142. The end of the last row is not
  // part of the result.
  let at = top;
  for (const { type } of rows) {
    offsets.push(at);
    at += ROW_HEIGHT[type];
  }
  return offsets;
}

type ListTexts = UiStrings['bookLists'];

const skeletons = (count: number): PickerRow[] =>
  Array.from({ length: count }, (_, no) => ({ key: `skeleton-${no}`, type: 'skeleton' }));

/**
 * The book's id is the row key, so keys stay unique only as long as no book occurs twice among the
 * rows.
 */
const bookRows = (books: PickableBook[]): PickerRow[] =>
  books.map((book) => ({ key: book.id, type: 'book', book }));

/** `found`: undefined while it is being searched for. */
export function searchRows(
  query: string,
  found: PickableBook[] | undefined,
  t: ListTexts,
): PickerRow[] {
  if (!found) return [{ key: 'summary', type: 'skelSummary' }, ...skeletons(4)];
  if (found.length === 0) return [{ key: 'nomatch', type: 'nomatch', query }];
  // What is not on the shelf counts as wished: of three found books with two on the shelf, the
  // tail gets 2 and 1.
  const shelved = found.filter((book) => book.on_shelf).length;
  const tail = t.pickFoundTail(shelved, found.length - shelved);
  return [
    { key: 'summary', type: 'summary', lead: t.pickFoundLead, count: found.length, tail },
    ...bookRows(found),
  ];
}

interface Browsing {
  groups: PickableGroups | undefined;
  /** The service is still looking for books that go with the list. */
  relating: boolean;
  listTitle: string;
  /** All wishes stand one below the other. */
  expanded: boolean;
}

export function browseRows(
  { groups, relating, listTitle, expanded }: Browsing,
  t: ListTexts,
): PickerRow[] {
  if (!groups) return [{ key: 'head', type: 'skelHead' }, ...skeletons(6)];
  const { related, wished, shelved, read, total } = groups;
  // This comes before the look at `relating`, so without any books there are no placeholders for
  // related ones.
  if (total === 0) return [{ key: 'empty', type: 'empty', text: t.pickEmpty }];

  const relatedHead = {
    key: 'related',
    type: 'head',
    label: t.pickGroupRelated(listTitle),
  } as const;
  const rows: PickerRow[] = [];
  // Stays 0 while related books are being looked for, so the `more` row then offers the whole
  // total.
  let shown = 0;
  if (relating) {
    rows.push({ ...relatedHead, busy: true }, ...skeletons(3));
  } else if (related.length > 0) {
    // Related books replace the other groups, which are then counted in the `more` row: 20 in
    // total with 2 related leaves 18.
    shown = related.length;
    rows.push({ ...relatedHead, count: shown, note: t.pickByRelevance }, ...bookRows(related));
  } else {
    shown = wished.length + shelved.length + read.length;
    if (wished.length > 0) {
      // Exactly six wishes get no link and stay a strip even when `expanded` is true. Seven get
      // the link, and `expanded` decides between strip and rows.
      const folds = wished.length > STRIP_BOOKS;
      const link = folds ? (expanded ? t.pickCollapse : `${t.pickAll} ›`) : undefined;
      rows.push(
        { key: 'wished', type: 'head', label: t.pickGroupWished, count: wished.length, link },
        ...(folds && expanded
          ? bookRows(wished)
          : [{ key: 'strip', type: 'strip' as const, books: wished }]),
      );
    }
    const groupRows = (key: string, label: string, books: PickableBook[]): PickerRow[] =>
      books.length > 0
        ? [{ key, type: 'head', label, count: books.length }, ...bookRows(books)]
        : [];
    rows.push(
      ...groupRows('shelved', t.pickGroupShelved, shelved),
      ...groupRows('read', t.pickGroupRead, read),
    );
  }
  // No row when everything is already shown, as with 7 wishes and a total of 7.
  if (total > shown) rows.push({ key: 'more', type: 'more', text: t.pickMore(total - shown) });
  return rows;
}

/** The list has the whole set that the volume belongs to. */
export const isCovered = (book: PickableBook, inList: ReadonlySet<string>): boolean =>
  !!book.parent_id && inList.has(book.parent_id) && !inList.has(book.id);

export function pickMeta(book: PickableBook, inList: ReadonlySet<string>, t: ListTexts): string {
  // Has to come first: a covered volume is not on the list itself and would otherwise get the
  // `setOf` text. A volume that is on the list along with its set is not covered and goes on to
  // the checks below.
  if (isCovered(book, inList)) return t.coveredBySet;
  if (!isSetVolume(book)) {
    // `filter` drops a missing author, so the line does not begin with a separator.
    return [book.author, book.on_shelf ? t.inShelf : t.wished].filter(Boolean).join(' · ');
  }
  // `isSetVolume` has made sure of the title, which the `!` relies on. A set of 6 leaves 5, and a
  // count of 0 stays at 0 instead of becoming -1.
  return inList.has(book.id)
    ? t.volAddedSetLeft(Math.max(0, book.set_count - 1))
    : t.setOf(book.set_title!, book.set_count);
}

/** Whether the book is a volume, and the title of its set is known. */
export const isSetVolume = ({ kind, parent_id, set_title }: PickableBook): boolean =>
  kind === 'volume' && !!parent_id && !!set_title;
