import { type ImportRow } from '@/api/imports';

/** Rows with similar questions are shown together. */
export type RowGroup = 'series' | 'away' | 'other';

const GROUPS: Record<string, RowGroup> = {
  series: 'series',
  series_pick: 'series',
  set: 'series',
  away: 'away',
  removed: 'away',
};

export const groupOf = ({ reason }: ImportRow): RowGroup => GROUPS[reason ?? ''] ?? 'other';

/** A row that the user has decided on this page. `row` is as it was before the decision. */
export interface Decided {
  row: ImportRow;
  confirmed: boolean;
  /** Tells the user what has become of the row. */
  line: string;
}

export type DecidedRows = Record<string, Decided>;

/** The rows that wait for the user. Those that were decided on this page keep their place. */
export function toCheck(rows: ImportRow[], decided: DecidedRows, group: RowGroup): ImportRow[] {
  const pending = rows.filter(({ id, state }) => state === 'check' && !decided[id]);
  return [...pending, ...Object.values(decided).map(({ row }) => row)]
    .filter((row) => groupOf(row) === group)
    .sort((one, other) => one.row_no - other.row_no);
}

export const undecided = (rows: ImportRow[], decided: DecidedRows, state: string): ImportRow[] =>
  rows.filter((row) => row.state === state && !decided[row.id]);

type Member = NonNullable<ImportRow['series']>[number]['members'][number];

/** How many books of a series are on the shelf, were taken off it, or are still to be added. */
export function seriesAtHome(members: Member[]) {
  const onShelf = members.filter(({ home }) => home === 'shelf').length;
  const takenOff = members.filter(({ home }) => home === 'away' || home === 'removed').length;
  return {
    onShelf,
    takenOff,
    toLookUp: members.filter(({ in_library }) => !in_library).length,
    toShelve: members.length - onShelf - takenOff,
  };
}

export const NO_BOOKS = { shelved: 0, have: 0, lookup: 0, check: 0, failed: 0 };
