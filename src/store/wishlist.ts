import { PENDING_TITLE } from '@/lib/book-title';
import { localDateTime } from '@/lib/day';
import { type BookInsight, parseInsight } from '@/lib/insight';

import { type AiStatus, baseBookFields, type BuyLinks, parseBuyLinks } from './books';
import { getDb, newId, type Sql } from './db';
import { orGone } from './gone';
import { trimmedOrNull } from './patch';
import { wishOtherEditions, type WishEdition } from './wish-editions';

type WishSource = 'detail' | 'share' | 'search' | 'list';

/** Null is an adult's own wish. The others are the states of a child's request. */
export type WishStatus = 'pending' | 'approved' | 'declined' | null;

/** Reasons a parent may give for turning a wish down. */
export const WISH_DECLINE_REASONS = ['later', 'content', 'similar', 'borrow', 'other'] as const;
export type WishDeclineReason = (typeof WISH_DECLINE_REASONS)[number];

/** The rows that make a book a wished one. `NOT_DECLINED` adds requests that wait for an answer. */
export const IS_WISHED = `(review_status IS NULL OR review_status = 'approved')`;
export const isWish = ({ review_status: status }: Pick<WishRow, 'review_status'>): boolean =>
  status === null || status === 'approved';
export const NOT_DECLINED = `(review_status IS NULL OR review_status IN ('pending', 'approved'))`;

/**
 * Adds an adult's wish, unless the book is wished or requested already. A request that was declined
 * doesn't prevent the wish.
 */
export async function addWishlist(
  bookId: string,
  childId: string | null,
  source: WishSource,
): Promise<void> {
  const db = await getDb();
  const wish = await db.getFirst<{ id: string; deleted: number }>(
    `SELECT id, deleted FROM wishlist WHERE book_id = ? AND (deleted = 1 OR ${NOT_DECLINED})
     ORDER BY deleted LIMIT 1`,
    [bookId],
  );
  if (!wish) {
    await db.run(
      `INSERT INTO wishlist (id, book_id, child_id, source, dirty) VALUES (?, ?, ?, ?, 1)`,
      [newId(), bookId, childId, source],
    );
  } else if (wish.deleted) {
    // The deleted row may hold the answer to an old request, which must not apply to the new wish.
    await db.run(
      `UPDATE wishlist SET deleted = 0, dirty = 1, child_id = ?, source = ?, created_at = ?,
         review_status = NULL, review_reason = NULL, review_note = NULL, reviewed_by = NULL,
         nudged_at = NULL
       WHERE id = ?`,
      [childId, source, localDateTime(), wish.id],
    );
  }
}

/** Ends all wishes and requests for a book, whatever their state. */
export const removeWishlist = (bookId: string, tx?: Sql): Promise<void> =>
  removeWishlistMany([bookId], tx);

export async function removeWishlistMany(bookIds: string[], tx?: Sql): Promise<void> {
  if (bookIds.length === 0) return;
  const db = tx ?? (await getDb());
  await db.run(
    `UPDATE wishlist SET deleted = 1, dirty = 1
     WHERE deleted = 0 AND book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(bookIds)],
  );
}

/** A child asks for a book. Asking again after an answer reopens the same request. */
export async function requestWish(bookId: string, childId: string): Promise<void> {
  const db = await getDb();
  const asked = await db.run(
    `UPDATE wishlist SET deleted = 0, dirty = 1, review_status = 'pending', review_reason = NULL,
       review_note = NULL, reviewed_by = NULL, created_at = ?
     WHERE id = (SELECT id FROM wishlist WHERE book_id = ? AND child_id = ?
                 ORDER BY deleted, rowid DESC LIMIT 1)`,
    [localDateTime(), bookId, childId],
  );
  if (asked.changes > 0) return;
  await db.run(
    `INSERT INTO wishlist (id, book_id, child_id, source, review_status, dirty)
     VALUES (?, ?, ?, 'detail', 'pending', 1)`,
    [newId(), bookId, childId],
  );
}

/** The child reminds the parents of a request. */
export async function nudgeWish(id: string): Promise<void> {
  const db = await getDb();
  const sql = `UPDATE wishlist SET nudged_at = ?, dirty = 1 WHERE id = ? AND deleted = 0`;
  await orGone(db.run(sql, [localDateTime(), id]));
}

/** Moves the book's requests from one state to another; false when none is in the state `from`. */
export async function reviewWish(
  bookId: string,
  from: WishStatus,
  to: WishStatus,
  reason: string | null,
  note: string | null,
  reviewer: string | null,
): Promise<boolean> {
  const db = await getDb();
  const declined = to === 'declined';
  const { changes } = await db.run(
    `UPDATE wishlist SET review_status = ?, review_reason = ?, review_note = ?, reviewed_by = ?,
       dirty = 1
     WHERE book_id = ? AND deleted = 0 AND review_status IS ?`,
    [to, declined ? reason : null, declined ? trimmedOrNull(note) : null, reviewer, bookId, from],
  );
  return changes > 0;
}

export interface WishRow {
  id: string;
  child_id: string | null;
  review_status: WishStatus;
  review_reason: string | null;
  review_note: string | null;
  nudged_at: string | null;
  reviewed_by: string | null;
}

/**
 * A book may have several rows, and the first in this order is shown: open requests come before
 * wishes, and these before declined requests; rows with a child before those without, newer ones
 * before older.
 */
const SPEAKS_FIRST = `CASE WHEN w.review_status = 'pending' THEN 0
    WHEN w.review_status IS NULL OR w.review_status = 'approved' THEN 1 ELSE 2 END,
  w.child_id IS NULL, w.rowid DESC`;

export async function listWishRows(bookId: string): Promise<WishRow[]> {
  const db = await getDb();
  return db.getAll<WishRow>(
    `SELECT id, child_id, review_status, review_reason, review_note, nudged_at, reviewed_by
     FROM wishlist w WHERE book_id = ? AND deleted = 0 ORDER BY ${SPEAKS_FIRST}`,
    [bookId],
  );
}

export const getWishRow = async (bookId: string): Promise<WishRow | null> =>
  (await listWishRows(bookId))[0] ?? null;

export async function isWishlisted(bookId: string): Promise<boolean> {
  const db = await getDb();
  const found = await db.getFirst(
    `SELECT 1 FROM wishlist WHERE book_id = ? AND deleted = 0 AND ${IS_WISHED} LIMIT 1`,
    [bookId],
  );
  return found !== null;
}

/** A book that has been on the shelf keeps the cover that the family gave it. */
const COVER = `COALESCE((SELECT f.cover_url FROM family_books f
  WHERE f.book_id = b.id AND (f.deleted = 0 OR f.away_reason IS NOT NULL)), b.cover_url) AS cover_url`;

/** A wished book; it is settled once it, or another edition of it, stands on the shelf. */
export interface WishItem extends Omit<WishRow, 'nudged_at' | 'reviewed_by'> {
  book_id: string;
  source: string | null;
  note: string | null;
  created_at: string;
  title: string;
  author: string | null;
  isbn: string | null;
  publisher: string | null;
  cover_url: string | null;
  insight: BookInsight | null;
  ai_status: AiStatus;
  buy_links: BuyLinks | null;
  on_shelf: boolean;
  other_edition: WishEdition | null;
}

type WishItemRow = Omit<WishItem, 'insight' | 'buy_links' | 'on_shelf' | 'other_edition'> & {
  audience: string | null;
  insight: string | null;
  buy_links: string | null;
  on_shelf: number;
};

/**
 * Every wished book once, even if the wish was declined. Books with an open request come first. In
 * both groups, the books that are still to get come before those that the family has by now.
 */
export async function listWishlist(): Promise<WishItem[]> {
  const db = await getDb();
  const [rows, editions] = await Promise.all([
    db.getAll<WishItemRow>(
      `SELECT w.id, w.book_id, w.child_id, w.source, w.review_status, w.review_reason, w.review_note,
         COALESCE(w.note, w.first_note) AS note, w.latest AS created_at, b.title, b.author, b.isbn,
         b.publisher, ${COVER}, b.audience, b.insight, b.ai_status, b.buy_links,
         EXISTS (SELECT 1 FROM family_books f WHERE f.book_id = w.book_id AND f.deleted = 0) AS on_shelf
       FROM (
         SELECT w.*, ROW_NUMBER() OVER (PARTITION BY w.book_id ORDER BY ${SPEAKS_FIRST}) AS place,
           MAX(w.created_at) OVER book AS latest, MAX(w.rowid) OVER book AS newest,
           FIRST_VALUE(w.note) OVER (PARTITION BY w.book_id ORDER BY w.note IS NULL, w.rowid) AS first_note
         FROM wishlist w WHERE w.deleted = 0 WINDOW book AS (PARTITION BY w.book_id)
       ) w JOIN books b ON b.id = w.book_id
       WHERE w.place = 1 ORDER BY w.latest DESC, w.newest DESC`,
    ),
    wishOtherEditions(),
  ]);
  const items = rows.map(({ audience, ...row }): WishItem => {
    const onShelf = row.on_shelf === 1;
    const { title, ai_status } = baseBookFields({ ...row, audience, family_cover: null });
    return {
      ...row,
      title,
      ai_status,
      insight: parseInsight(row.insight),
      buy_links: parseBuyLinks(row.buy_links),
      on_shelf: onShelf,
      other_edition: onShelf ? null : (editions.get(row.book_id) ?? null),
    };
  });
  const group = (wish: WishItem) =>
    (wish.review_status === 'pending' ? 0 : 2) + (wish.on_shelf || wish.other_edition ? 1 : 0);
  return items.sort((a, b) => group(a) - group(b));
}

interface PendingWish {
  book_id: string;
  child_id: string | null;
  title: string;
  cover_url: string | null;
}

const OFF_SHELF = `NOT EXISTS
  (SELECT 1 FROM family_books f WHERE f.book_id = w.book_id AND f.deleted = 0)`;

/** What the children have asked for that is neither answered nor at home yet, newest first. */
export async function listPendingWishes(): Promise<PendingWish[]> {
  const db = await getDb();
  return db.getAll<PendingWish>(
    `SELECT w.book_id, w.child_id, b.title, ${COVER} FROM wishlist w
     JOIN books b ON b.id = w.book_id
     WHERE w.deleted = 0 AND w.review_status = 'pending' AND ${OFF_SHELF}
     GROUP BY w.book_id ORDER BY MAX(w.rowid) DESC`,
  );
}

/** How many wished books are still to get. */
export async function countActiveWishlist(): Promise<number> {
  const db = await getDb();
  const [wished, editions] = await Promise.all([
    db.getAll<{ book_id: string }>(
      `SELECT DISTINCT book_id FROM wishlist w
       WHERE w.deleted = 0 AND ${NOT_DECLINED} AND ${OFF_SHELF}`,
    ),
    wishOtherEditions(),
  ]);
  return wished.filter((wish) => !editions.has(wish.book_id)).length;
}

export async function hasUnshelvedWishes(): Promise<boolean> {
  const db = await getDb();
  const found = await db.getFirst(
    `SELECT 1 FROM wishlist w WHERE w.deleted = 0 AND ${OFF_SHELF} LIMIT 1`,
  );
  return found !== null;
}

interface UnshelvedWish {
  id: string;
  title: string;
  author: string | null;
  publisher: string | null;
  cover_url: string | null;
}

/** The identified books that are wished in any state and not on the shelf. */
export async function listUnshelvedWishes(): Promise<UnshelvedWish[]> {
  const db = await getDb();
  return db.getAll<UnshelvedWish>(
    `SELECT b.id, b.title, b.author, b.publisher, ${COVER} FROM wishlist w
     JOIN books b ON b.id = w.book_id
     WHERE w.deleted = 0 AND ${OFF_SHELF} AND b.title <> ? GROUP BY b.id ORDER BY MIN(w.rowid)`,
    [PENDING_TITLE],
  );
}

/** Moves a wish onto the shelf book that fulfils it. */
export async function repointWishlist(wishedId: string, shelfBookId: string): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    const known = await tx.getFirst(
      `SELECT 1 FROM wishlist WHERE book_id = ? AND deleted = 0 LIMIT 1`,
      [shelfBookId],
    );
    if (known) return removeWishlist(wishedId, tx);
    await tx.run(`UPDATE wishlist SET book_id = ?, dirty = 1 WHERE book_id = ? AND deleted = 0`, [
      shelfBookId,
      wishedId,
    ]);
  });
}
