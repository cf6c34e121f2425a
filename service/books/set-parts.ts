import { idOf } from '../catalogue/books';
import { giftBoxes } from '../catalogue/gift-boxes';
import { type Db } from '../core/database';
import { type Book, getBook, HERE } from './catalogue';

/** The volumes of a set: those that everybody knows, and those that the family has listed itself. */
export const volumesOf = (db: Db, familyId: string, setId: string): Book[] =>
  db.all<Book>(
    `SELECT * FROM books WHERE ${HERE} AND parent_id = ? ORDER BY volume_no`,
    ...[familyId, setId],
  );

/** Gives each volume that comes into a set the number that it wants, or the next that is free. */
export function freeNumbers(db: Db, familyId: string, setId: string) {
  const taken = new Set(volumesOf(db, familyId, setId).map(({ volume_no: no }) => no));
  return (wanted: number | null): number => {
    let no = wanted ?? 1;
    while (taken.has(no)) no += 1;
    taken.add(no);
    return no;
  };
}

/** The books of each gift box in their order, by the box's id. */
const MEMBERS = new Map(
  giftBoxes.map(({ key, members = [] }) => [idOf(key), members.map((member) => idOf(member))]),
);

/** The books of a gift box, which are sold by themselves too. */
export const inGiftBox = (db: Db, boxId: string): Book[] =>
  (MEMBERS.get(boxId) ?? []).map((id) => getBook(db, id)!);

/** All that comes in a set. */
export const partsOf = (db: Db, familyId: string, setId: string): Book[] => [
  ...volumesOf(db, familyId, setId),
  ...inGiftBox(db, setId),
];

/** The sets that a book comes in, its own before the gift boxes. */
export const setsWith = ({ id, parent_id: homeId }: Book): string[] => [
  ...(homeId ? [homeId] : []),
  ...[...MEMBERS].filter(([, ids]) => ids.includes(id)).map(([boxId]) => boxId),
];
