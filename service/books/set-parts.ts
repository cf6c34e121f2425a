import { idOf } from '../catalogue/books';
import { giftBoxes } from '../catalogue/gift-boxes';
import { type Db } from '../core/database';
import { type Book, getBook } from './catalogue';

/** The volumes of a set: those that everybody knows, and those that the family has listed itself. */
export const volumesOf = (db: Db, familyId: string, setId: string): Book[] =>
  db.all<Book>(
    `SELECT * FROM books WHERE parent_id = ? AND merged_into IS NULL
       AND (family_id IS NULL OR family_id = ?) ORDER BY volume_no`,
    setId,
    familyId,
  );

/** The number that a new volume gets: the wanted one, or the next that nobody has. */
export function freeNumber(db: Db, familyId: string, setId: string, wanted: number | null): number {
  const taken = new Set(volumesOf(db, familyId, setId).map(({ volume_no: no }) => no));
  let no = wanted ?? 1;
  while (taken.has(no)) no += 1;
  return no;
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
