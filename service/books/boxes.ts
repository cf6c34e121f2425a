/*
 * Joins two sources of set membership for its two routes. Volumes name their set in `parent_id`,
 * while the books of a gift box are listed in the catalogue and may have another set as their
 * parent. So one book can come in several sets, and both routes put the two sources together
 * through the same helpers.
 */
import { type SetOfBook, type SetVolume } from '@/api/wire/books';

import { idOf } from '../catalogue/books';
import { giftBoxes } from '../catalogue/gift-boxes';
import { type Callers, type Member } from '../core/callers';
import { type Service } from '../core/service';
import { type Book, getBook, wireBook } from './catalogue';
import { onShelf, theBook } from './shelf';

/** The books of each gift box in their order, by the box's id. */
const MEMBERS = new Map(
  giftBoxes.map(({ key, members = [] }) => [idOf(key), members.map((member) => idOf(member))]),
);

/** What sets consist of, and which sets a book comes in. */
export function boxRoutes({ member }: Callers, service: Service): void {
  const { db } = service;
  const volumesOf = (who: Member, setId: string) =>
    db.all<Book>(
      `SELECT * FROM books WHERE parent_id = ? AND merged_into IS NULL
         AND (family_id IS NULL OR family_id = ?) ORDER BY volume_no`,
      setId,
      who.familyId,
    );
  // Each member needs a row in `books`: the `!` only quiets the type, and `wireBook` would throw
  // on undefined.
  const membersOf = (setId: string) => (MEMBERS.get(setId) ?? []).map((id) => getBook(db, id)!);

  member.get<{ volumes: SetVolume[] }>('/books/:id/volumes', ({ who, param }) => {
    const { id } = theBook(service, who, param('id'));
    // A member may have a `volume_no` from its own set, so its place in this box goes out as
    // `set_no`, counted from 1.
    const members = membersOf(id).map((book, at) => ({
      ...wireBook(book),
      member: true,
      set_no: at + 1,
    }));
    return { volumes: [...volumesOf(who, id).map(wireBook), ...members] };
  });

  member.get<{ sets: SetOfBook[] }>('/books/:id/sets', ({ who, param }) => {
    const { id: bookId, parent_id: homeId } = theBook(service, who, param('id'));
    // Looks through the boxes backwards, since a member's row doesn't say which boxes it is in.
    const boxIds = [...MEMBERS].filter(([, ids]) => ids.includes(bookId)).map(([boxId]) => boxId);
    return {
      sets: [...(homeId ? [homeId] : []), ...boxIds].map((setId) => {
        const { id, title, cover_url } = theBook(service, who, setId);
        const books = [...volumesOf(who, id), ...membersOf(id)];
        const held = books.filter((book) => onShelf(db, who.familyId, book.id)).length;
        return { id, title, cover_url, total: books.length, held, home: id === homeId };
      }),
    };
  });
}
