import { COVER_ASPECT, Space } from '@/constants/metrics';
import { SECTION_LETTERS } from '@/lib/title-order';
import { setModeFor, type ShelfLayout, type ShelfView } from '@/shelf/view-settings';

import { type FoldedShelf, type ShelfEntry, volumesOf } from '../facts/fold';
import { type Arranged } from './arrange';

export type ShelfRow =
  | { type: 'head'; key: string; letter: string }
  | { type: 'grid'; key: string; books: ShelfEntry[] }
  | { type: 'item' | 'vol'; key: string; book: ShelfEntry };

export const GRID_GAP = 14;
/** The height of the texts below a cover. */
const CELL_TEXT = 42;

export function gridCell(columnWidth: number, columns: number) {
  const width = (columnWidth - 2 * Space.page - (columns - 1) * GRID_GAP) / columns;
  return { width, height: width / COVER_ASPECT + CELL_TEXT };
}

export const isExpanded = (id: string, view: ShelfView, toggles: ReadonlySet<string>): boolean =>
  (setModeFor(view, id) === 'spread') !== toggles.has(id);

interface RowsInput extends Arranged {
  layout: ShelfLayout;
  columns: number;
  /** The books to list under a set; empty while the set is closed. */
  volumesUnder: (set: ShelfEntry) => ShelfEntry[];
}

/** The books to list under an open set: those that pass the filter, or all if none does. */
export function listedVolumes(
  shelf: FoldedShelf,
  setId: string,
  passes: (book: ShelfEntry) => boolean,
): ShelfEntry[] {
  const volumes = volumesOf(shelf, setId);
  const passing = volumes.filter(passes);
  return passing.length > 0 ? passing : volumes;
}

export function shelfRows({ books, sections, layout, columns, volumesUnder }: RowsInput) {
  const rows: ShelfRow[] = [];
  let section: string | undefined;
  let open: ShelfEntry[] | undefined;
  for (const book of books) {
    const letter = sections?.get(book.id);
    if (letter && letter !== section) {
      rows.push({ type: 'head', key: `h:${letter}`, letter });
      open = undefined;
    }
    section = letter;
    if (layout === 'list') {
      rows.push({ type: 'item', key: book.id, book });
      for (const volume of book.kind === 'set' ? volumesUnder(book) : []) {
        rows.push({ type: 'vol', key: `v:${volume.id}`, book: volume });
      }
    } else if (open && open.length < columns) {
      open.push(book);
    } else {
      open = [book];
      rows.push({ type: 'grid', key: `g:${book.id}`, books: open });
    }
  }
  return rows;
}

/** Where each row begins, and finally where the last one ends. Heights are fixed, not measured. */
export function rowOffsets(rows: ShelfRow[], cellHeight: number): number[] {
  const heights = { head: 36, grid: cellHeight + GRID_GAP, item: 76, vol: 56 };
  const offsets = [0];
  for (const row of rows) offsets.push(offsets[offsets.length - 1] + heights[row.type]);
  return offsets;
}

interface LaidOut {
  rows: ShelfRow[];
  offsets: number[];
}

/**
 * Where the list has to scroll so that the same books stay in view when the window's width, and with
 * it the number of columns, has changed. `y` is how far the list was scrolled before.
 */
export function sameBooksAt(y: number, before: LaidOut, now: LaidOut): number {
  const was = before.offsets.findLastIndex((offset) => offset <= y);
  const row = before.rows[was];
  const id = row?.type === 'grid' ? row.books[0].id : row?.key;
  const at = now.rows.findIndex((one) =>
    one.type === 'grid' ? one.books.some((book) => book.id === id) : one.key === id,
  );
  if (at < 0) return y;
  const within = (y - before.offsets[was]) / (before.offsets[was + 1] - before.offsets[was]);
  return now.offsets[at] + within * (now.offsets[at + 1] - now.offsets[at]);
}

export const letterRows = (rows: ShelfRow[]): ReadonlyMap<string, number> =>
  new Map(rows.flatMap((row, at) => (row.type === 'head' ? [[row.letter, at] as const] : [])));

/** The row that a letter leads to: its own head, or that of the next letter with books. */
export function rowOfLetter(present: ReadonlyMap<string, number>, letter: string): number | null {
  const from = SECTION_LETTERS.indexOf(letter);
  const found = SECTION_LETTERS.slice(from).find((each) => present.has(each));
  return found ? present.get(found)! : null;
}
