import { idOf } from '../catalogue/books';
import { giftBoxes } from '../catalogue/gift-boxes';
import { type Db } from '../core/database';
import { type Book, getBook } from './catalogue';

/** The books of each gift box in their order, by the box's id. */
const MEMBERS = new Map(
  giftBoxes.map(({ key, members = [] }) => [idOf(key), members.map((member) => idOf(member))]),
);

/** The books of a gift box, which are sold by themselves too. */
export const inGiftBox = (db: Db, boxId: string): Book[] =>
  (MEMBERS.get(boxId) ?? []).map((id) => getBook(db, id)!);

export const giftBoxesWith = (bookId: string): string[] =>
  [...MEMBERS].filter(([, ids]) => ids.includes(bookId)).map(([boxId]) => boxId);
