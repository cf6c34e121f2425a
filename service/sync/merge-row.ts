import { type Values } from '../core/rows';
import { type Table } from './tables';

/** A row as somebody has it, or once had it. */
export type State = { deleted: boolean; values: Values };

type Merging = {
  sent: State;
  /** The row as the phone had it before the change. Null if the row is new to the service. */
  known: State | null;
  /** The family's row as it stands. */
  stored: State | null;
};

/**
 * Phones store true as 1, and a missing value as null. So 1 has to equal true, and null a missing
 * value.
 */
const plain = (value: unknown) =>
  JSON.stringify(typeof value === 'boolean' ? Number(value) : (value ?? null));

/** Texts are compared directly. Turning long ones into JSON would take most of a sync's time. */
const isEqual = (one: unknown, other: unknown): boolean =>
  typeof one === 'string' && typeof other === 'string'
    ? one === other
    : plain(one) === plain(other);

/**
 * The columns whose values in the row differ from the sent ones. Columns that weren't sent don't
 * count.
 */
const differing = (names: string[], sent: Values, row: Values): string[] =>
  names.filter((name) => name in sent && !isEqual(sent[name], row[name]));

/** Whether a row is word for word as it was sent. */
export const isSame = (names: string[], sent: State, row: State): boolean =>
  sent.deleted === row.deleted && differing(names, sent.values, row.values).length === 0;

/** Like `isSame`, but it doesn't matter what a deleted row holds. */
export const isAsSent = (names: string[], sent: State, row: State): boolean =>
  (sent.deleted && row.deleted) || isSame(names, sent, row);

function changedSince(
  { columns, fixed = [], together = [] }: Table,
  known: Values,
  sent: Values,
  stored = known,
) {
  // If the phone has emptied a column that somebody else has changed meanwhile, their value stays.
  // For example, if a phone dissolves a set, a book that somebody else has put into another set
  // meanwhile stays there.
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
 * The family's row with the changes from the phone. Phones send whole rows, so only what differs
 * from `known` is a change. In other columns, what others have changed meanwhile stays. Null if
 * nothing was changed.
 */
export function mergeRow(table: Table, { sent, known, stored }: Merging): State | null {
  const before = known ?? stored;
  if (!before) return sent;
  // The phone already knew that the row was deleted. Somebody else has put it back since.
  if (known?.deleted && sent.deleted && stored && !stored.deleted) return null;
  // If the row is new to the service, only columns with a value count as changed.
  const changed = changedSince(table, known?.values ?? {}, sent.values, stored?.values);
  const isTurned = before.deleted !== sent.deleted;
  if (!isTurned && changed.length === 0) return null;
  if (!stored) return sent;
  // When a row comes back, columns that belong together are all taken from the phone: a book that
  // is back on the shelf is no longer given away, and a wish that is made again has no answer yet.
  const isBack = isTurned && !sent.deleted && stored.deleted;
  const chosen = isBack ? [...changed, ...(table.together ?? []).flat()] : changed;
  // The family's copy was borrowed, and went back to its lender. A phone that never knew of it has
  // scanned another copy, which isn't at that lender's.
  if (isBack && !known && stored.values.away_reason === 'returned') chosen.push('location_id');
  const values = { ...stored.values };
  for (const name of chosen) if (name in sent.values) values[name] = sent.values[name];
  return { deleted: isTurned ? sent.deleted : stored.deleted, values };
}
