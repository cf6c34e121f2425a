import { type Values } from '../core/rows';
import { type Table } from './tables';

/** A row as somebody has it, or once had it. */
export type State = { deleted: boolean; values: Values };

type Merging = {
  sent: State;
  /** What the phone had before its eyes when it changed the row; null of a row that is new here. */
  known: State | null;
  /** The family's row as it stands. */
  stored: State | null;
};

/** A phone knows no booleans, and has something in every column. */
const plain = (value: unknown) =>
  JSON.stringify(typeof value === 'boolean' ? Number(value) : (value ?? null));

/** Long texts are compared as they are: written out, they would take most of a sync's time. */
const isEqual = (one: unknown, other: unknown): boolean =>
  typeof one === 'string' && typeof other === 'string'
    ? one === other
    : plain(one) === plain(other);

/** Where a row holds something else than what was sent of it. */
const differing = (names: string[], sent: Values, row: Values): string[] =>
  names.filter((name) => name in sent && !isEqual(sent[name], row[name]));

/** Whether a row is word for word as it was sent. */
export const isSame = (names: string[], sent: State, row: State): boolean =>
  sent.deleted === row.deleted && differing(names, sent.values, row.values).length === 0;

/** The same, but nobody minds what a deleted row holds. */
export const isAsSent = (names: string[], sent: State, row: State): boolean =>
  (sent.deleted && row.deleted) || isSame(names, sent, row);

function changedSince(
  { columns, fixed = [], together = [] }: Table,
  known: Values,
  sent: Values,
  stored = known,
) {
  // What is emptied here stays as others have changed it meanwhile: who dissolves a set doesn't mean the one
  // that a book has come to since.
  const isEmptied = (name: string) => sent[name] === null;
  const theirs = differing(columns, known, stored).filter(isEmptied);
  const theirGroups = together.filter(
    (group) => group.every(isEmptied) && group.some((name) => theirs.includes(name)),
  );
  const others = [...fixed, ...theirs, ...theirGroups.flat()];
  const changed = differing(columns, sent, known).filter((name) => !others.includes(name));
  const along = together.filter((group) => group.some((name) => changed.includes(name)));
  return [...changed, ...along.flat()];
}

/**
 * The family's row with what was changed on the phone, which sends whole rows: what others have changed
 * meanwhile stays. Null where the phone has changed nothing.
 */
export function mergeRow(table: Table, { sent, known, stored }: Merging): State | null {
  const before = known ?? stored;
  if (!before) return sent;
  // A deletion that was known already, of a row that is back by now.
  if (known?.deleted && sent.deleted && stored && !stored.deleted) return null;
  // The empty columns of a row that is new here say nothing.
  const changed = changedSince(table, known?.values ?? {}, sent.values, stored?.values);
  const isTurned = before.deleted !== sent.deleted;
  if (!isTurned && changed.length === 0) return null;
  if (!stored) return sent;
  // Back on the shelf, a book is no longer given away, and a wish not yet answered.
  const isBack = isTurned && !sent.deleted && stored.deleted;
  const chosen = isBack ? [...changed, ...(table.together ?? []).flat()] : changed;
  // Who never knew of the borrowed copy that went back has scanned another one.
  if (isBack && !known && stored.values.away_reason === 'returned') chosen.push('location_id');
  const values = { ...stored.values };
  for (const name of chosen) if (name in sent.values) values[name] = sent.values[name];
  return { deleted: isTurned ? sent.deleted : stored.deleted, values };
}
