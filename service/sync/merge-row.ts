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

/** Whether a column was sent with another value than it has in the row. */
const isOther = (name: string, sent: Values, row: Values): boolean =>
  name in sent && !isEqual(sent[name], row[name]);

/** Whether a row is word for word as it was sent. */
export const isSame = (names: string[], sent: State, row: State): boolean =>
  sent.deleted === row.deleted && !names.some((name) => isOther(name, sent.values, row.values));

/** Like `isSame`, but it doesn't matter what a deleted row holds. */
export const isAsSent = (names: string[], sent: State, row: State): boolean =>
  (sent.deleted && row.deleted) || isSame(names, sent, row);

/** The units that a phone can change: columns that only make sense together, and single ones. */
const unitsOf = ({ columns, fixed = [], together = [] }: Table): string[][] => [
  ...together,
  ...columns.filter((name) => ![...fixed, ...together.flat()].includes(name)).map((name) => [name]),
];

/**
 * Whether the phone has changed a unit. If it has emptied what somebody else has changed meanwhile,
 * their value stays: a phone that dissolves a set takes no book out of another set. In a row that is
 * new to the service, only columns with a value count as changed.
 */
function isChanged(unit: string[], sent: Values, known: Values = {}, stored = known): boolean {
  const emptied = unit.filter((name) => sent[name] === null);
  const theirs = emptied.filter((name) => isOther(name, known, stored));
  if (theirs.length > 0 && emptied.length === unit.length) return false;
  return unit.some((name) => isOther(name, sent, known) && !theirs.includes(name));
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
  const isTurned = before.deleted !== sent.deleted;
  // When a row comes back, columns that belong together are all taken from the phone: a book that
  // is back on the shelf is no longer given away, and a wish that is made again has no answer yet.
  const isBack = isTurned && !sent.deleted && stored?.deleted;
  const isTaken = (unit: string[]) =>
    (isBack && unit.length > 1) || isChanged(unit, sent.values, known?.values, stored?.values);
  const chosen = unitsOf(table).filter(isTaken);
  if (!isTurned && chosen.length === 0) return null;
  if (!stored) return sent;
  // The family's copy was borrowed, and went back to its lender. A phone that never knew of it has
  // scanned another copy, which isn't at that lender's.
  if (isBack && !known && stored.values.away_reason === 'returned') chosen.push(['location_id']);
  const values = { ...stored.values };
  for (const name of chosen.flat()) if (name in sent.values) values[name] = sent.values[name];
  return { deleted: isTurned ? sent.deleted : stored.deleted, values };
}
