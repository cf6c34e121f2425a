/*
 * Reads the books of lists together with how far a child or the family has come with them, and
 * changes which books a list holds, their order and their notes. One query in `listItemsOfLists`
 * gathers items, readings and wishes, and `toItem` shapes each row, with `stateOf` judging the
 * progress. Removing a book only marks its row in `book_list_items` as deleted, so adding looks
 * through `itemOf` for an old row to revive before it inserts one. Changed rows are left `dirty`.
 * `addSetToList` opens its own transaction, while the other writers can join the caller's through
 * `tx`.
 */
import { Limits } from '@/constants/limits';
import { beginning } from '@/lib/beginning';
import { localDateTime } from '@/lib/day';
import { addTo } from '@/lib/groups';
import { type AgeRange, ageRange } from '@/lib/insight';
import { firstSentence } from '@/lib/sentences';

import { getDb, newId, type Sql } from './db';
import { mustBeThere } from './gone';
import { trimmedOrNull } from './patch';
import { POSITION_STEP } from './positions';
import {
  IS_WISHED,
  WISH_DECLINE_REASONS,
  type WishDeclineReason,
  type WishStatus,
} from './wishlist';

/**
 * Reading outranks owning: a book with a reading is `done` or `reading` even when it isn't on the
 * shelf. `have` and `missing` are only for books without one.
 */
export type ListItemState = 'done' | 'reading' | 'have' | 'missing';

/** A book of a list with how far a child, or the whole family, has come with it. */
export interface ListItem {
  /**
   * When a list holds the book in several rows, this is the smallest of their ids.
   */
  id: string;
  book_id: string;
  note: string | null;
  position: number;
  title: string;
  author: string | null;
  publisher: string | null;
  cover_url: string | null;
  kind: string;
  ai_status: string;
  listen_age: AgeRange | null;
  read_age: AgeRange | null;
  on_shelf: boolean;
  has_read: boolean;
  wished: boolean;
  /** What became of the child's request for the book, or else of another child's. */
  wish_status: WishStatus;
  wish_reason: WishDeclineReason | null;
  /**
   * The child whose request gave `wish_status`, which may be another child than the one asked
   * about.
   */
  wish_child_id: string | null;
  wish_pending: boolean;
  state: ListItemState;
  /**
   * The furthest page in readings of this very book. Pages from the volumes of a set are left out,
   * because they don't compare with the set's own `pages`.
   */
  max_page: number | null;
  pages: number | null;
  last_read: string | null;
  summary: string | null;
}

interface ItemRow extends Pick<
  ListItem,
  | 'id'
  | 'book_id'
  | 'note'
  | 'position'
  | 'title'
  | 'author'
  | 'publisher'
  | 'cover_url'
  | 'max_page'
  | 'pages'
  | 'last_read'
  | 'summary'
  | 'wish_child_id'
> {
  list_id: string;
  kind: string | null;
  ai_status: string | null;
  /**
   * The ages come out of JSON, so their type isn't certain until `ageRange` has taken them.
   */
  listen_min: unknown;
  listen_max: unknown;
  read_min: unknown;
  read_max: unknown;
  on_shelf: number;
  /**
   * Null when the book has no reading, since the query joins readings with a LEFT JOIN.
   */
  finished: number | null;
  wished: number;
  wish_status: string | null;
  wish_reason: string | null;
}

function stateOf(row: ItemRow): ListItemState {
  if (row.last_read === null) return row.on_shelf ? 'have' : 'missing';
  // A reading without a page number counts as the whole book. This also makes a set `done` once
  // any volume has been read, if the set itself has no page noted. With pages, 32 of 32 is read
  // through and 20 of 32 isn't; an unknown or zero page count never is, so then only `finished`
  // gives `done`.
  const readThrough =
    row.max_page === null || (row.pages !== null && row.pages > 0 && row.max_page >= row.pages);
  return row.finished || readThrough ? 'done' : 'reading';
}

const WISH_STATES = ['pending', 'approved', 'declined'] as const;

function toItem(row: ItemRow): ListItem {
  const { list_id: _list, listen_min, listen_max, read_min, read_max, finished: _, ...item } = row;
  // The stored status and reason are plain text. A value that isn't among the known ones becomes
  // null instead of reaching the screens.
  const status = WISH_STATES.find((known) => known === row.wish_status) ?? null;
  const reason = WISH_DECLINE_REASONS.find((known) => known === row.wish_reason) ?? null;
  return {
    ...item,
    kind: row.kind ?? 'single',
    ai_status: row.ai_status ?? 'none',
    listen_age: ageRange(listen_min, listen_max),
    read_age: ageRange(read_min, read_max),
    on_shelf: row.on_shelf === 1,
    has_read: row.last_read !== null,
    wished: row.wished === 1,
    wish_status: status,
    wish_reason: status === 'declined' ? reason : null,
    wish_pending: status === 'pending',
    state: stateOf(row),
    summary: firstSentence(typeof row.summary === 'string' ? row.summary : null),
  };
}

/** The books of each list in order, without repeats. Readings of a volume count for its set. */
export async function listItemsOfLists(
  listIds: string[],
  childId: string | null,
): Promise<Map<string, ListItem[]>> {
  const db = await getDb();
  // A reading without a child counts for every child. Without a `childId`, the readings of all
  // children count.
  const whose = childId ? 'AND (g.child_id = ? OR g.child_id IS NULL)' : '';
  const child = childId ? [childId] : [];
  // Repeats of a book in a list are grouped into one item at the smallest position. For each book
  // `requests` ranks this child's own request first, since a match makes the `<>` comparison 0,
  // and then the newest; only place 1 is joined. `facts` is null for invalid JSON, because `->>`
  // would fail the whole query on it. The parameters follow the order of the placeholders: lists,
  // the optional child of `whose`, then the child for the ranking.
  const rows = await db.getAll<ItemRow>(
    `WITH items AS MATERIALIZED (
       SELECT i.list_id, MIN(i.id) AS id, i.book_id, MAX(i.note) AS note,
         MIN(i.position) AS position, MIN(i.created_at) AS created_at, MIN(i.rowid) AS at
       FROM book_list_items i
       WHERE i.list_id IN (SELECT value FROM json_each(?)) AND i.deleted = 0
       GROUP BY i.list_id, i.book_id
     ),
     listed AS MATERIALIZED (SELECT DISTINCT book_id FROM items),
     readings AS MATERIALIZED (
       SELECT r.book_id, MAX(g.read_at) AS last_read, MAX(g.finished = 1) AS finished,
         MAX(CASE WHEN g.book_id = r.book_id THEN g.page_no END) AS max_page
       FROM (
         SELECT book_id, book_id AS part FROM listed
         UNION ALL
         SELECT l.book_id, v.id FROM listed l CROSS JOIN books v ON v.parent_id = l.book_id
       ) r CROSS JOIN reading_logs g ON g.book_id = r.part AND g.deleted = 0 ${whose}
       GROUP BY r.book_id
     ),
     requests AS MATERIALIZED (
       SELECT w.book_id, w.review_status, w.review_reason, w.child_id, ROW_NUMBER() OVER (
           PARTITION BY w.book_id ORDER BY COALESCE(w.child_id, '') <> ?, w.rowid DESC
         ) AS place
       FROM wishlist w WHERE w.deleted = 0 AND w.review_status IS NOT NULL
         AND w.book_id IN (SELECT book_id FROM listed)
     )
     SELECT i.list_id, i.id, i.book_id, i.note, i.position, b.title, b.author, b.publisher, b.kind, b.ai_status,
       b.pages, COALESCE(f.cover_url, b.cover_url) AS cover_url, f.id IS NOT NULL AS on_shelf,
       r.last_read, r.finished, r.max_page,
       EXISTS (SELECT 1 FROM wishlist w
               WHERE w.book_id = i.book_id AND w.deleted = 0 AND ${IS_WISHED}) AS wished,
       q.review_status AS wish_status, q.review_reason AS wish_reason, q.child_id AS wish_child_id,
       COALESCE(b.facts ->> '$.listen_age.min', b.facts ->> '$.min_age') AS listen_min,
       COALESCE(b.facts ->> '$.listen_age.max', b.facts ->> '$.max_age') AS listen_max,
       b.facts ->> '$.independent_read_age.min' AS read_min,
       b.facts ->> '$.independent_read_age.max' AS read_max,
       b.facts ->> '$.summary' AS summary
     FROM items i
     JOIN (SELECT *, CASE WHEN json_valid(insight) THEN insight END AS facts FROM books) b
       ON b.id = i.book_id
     LEFT JOIN family_books f ON f.book_id = i.book_id AND f.deleted = 0
     LEFT JOIN readings r ON r.book_id = i.book_id
     LEFT JOIN requests q ON q.book_id = i.book_id AND q.place = 1
     ORDER BY i.position, i.created_at, i.at`,
    [JSON.stringify(listIds), ...child, childId ?? ''],
  );
  // Rows arrive sorted by position over all lists, so adding them one by one keeps the order
  // within each. A list without books gets no entry.
  const lists = new Map<string, ListItem[]>();
  for (const row of rows) addTo(lists, row.list_id, toItem(row));
  return lists;
}

export const listBookListItems = async (
  listId: string,
  childId: string | null,
): Promise<ListItem[]> => (await listItemsOfLists([listId], childId)).get(listId) ?? [];

/** Whether a missing book can still be wished for. */
export const canAddWish = (item: ListItem): boolean =>
  item.state === 'missing' && !item.wished && item.wish_status === null;

/**
 * Takes the list's id as a parameter of its own, at the place where it is inserted into a
 * statement. Deleted items don't count, and an empty list starts at one step.
 */
const NEXT_POSITION = `(SELECT COALESCE(MAX(position), 0) + ${POSITION_STEP} FROM book_list_items
  WHERE list_id = ? AND deleted = 0)`;

/**
 * Throws `Gone` for a deleted list. Sorting by `deleted` prefers a live row, so a deleted row is
 * returned only if the list doesn't have the book now.
 */
async function itemOf(db: Sql, listId: string, bookId: string) {
  await mustBeThere('book_lists', listId, db);
  return db.getFirst<{ id: string; deleted: number }>(
    `SELECT id, deleted FROM book_list_items WHERE list_id = ? AND book_id = ?
     ORDER BY deleted LIMIT 1`,
    [listId, bookId],
  );
}

/** Appends a book; false when the list has it already. */
export async function addBookToList(listId: string, bookId: string, tx?: Sql): Promise<boolean> {
  const db = tx ?? (await getDb());
  const item = await itemOf(db, listId, bookId);
  if (item && !item.deleted) return false;
  // Reviving gives the item a new place at the end and a new time, but leaves its old note.
  if (item) {
    await db.run(
      `UPDATE book_list_items SET deleted = 0, dirty = 1, position = ${NEXT_POSITION}, created_at = ?
       WHERE id = ?`,
      [listId, localDateTime(), item.id],
    );
  } else {
    await db.run(
      `INSERT INTO book_list_items (id, list_id, book_id, position, dirty)
       VALUES (?, ?, ?, ${NEXT_POSITION}, 1)`,
      [newId(), listId, bookId, listId],
    );
  }
  return true;
}

/** Adds a whole set in the place of its volumes that are listed one by one. */
export async function addSetToList(
  listId: string,
  setId: string,
): Promise<{ added: boolean; merged: number }> {
  return (await getDb()).withTransaction(async (tx) => {
    const item = await itemOf(tx, listId, setId);
    // With the set already listed, its volumes stay as they are.
    if (item && !item.deleted) return { added: false, merged: 0 };

    // Read before anything is written, because the first volume's position and the notes pass to
    // the set.
    const volumes = await tx.getAll<{ id: string; position: number; note: string | null }>(
      `SELECT i.id, i.position, i.note FROM book_list_items i
       JOIN books b ON b.id = i.book_id AND b.parent_id = ?
       WHERE i.list_id = ? AND i.deleted = 0 ORDER BY i.position`,
      [setId, listId],
    );
    const notes = volumes.map((volume) => volume.note?.trim()).filter(Boolean);
    // A note is kept only if exactly one volume has one. Otherwise null also clears what a revived
    // row still carried.
    const note = notes.length === 1 ? notes[0]! : null;
    await addBookToList(listId, setId, tx);
    // `addBookToList` has put the set at the end; this moves it to its first volume. Volumes at
    // positions 20 and 50 put it at 20, and without volumes it stays at the end.
    await tx.run(
      `UPDATE book_list_items SET note = ?, position = COALESCE(?, position)
       WHERE list_id = ? AND book_id = ? AND deleted = 0`,
      [note, volumes[0]?.position ?? null, listId, setId],
    );
    await tx.run(
      `UPDATE book_list_items SET deleted = 1, dirty = 1
       WHERE id IN (SELECT value FROM json_each(?))`,
      [JSON.stringify(volumes.map((volume) => volume.id))],
    );
    return { added: true, merged: volumes.length };
  });
}

export async function removeBookFromList(listId: string, bookId: string, tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  await db.run(
    `UPDATE book_list_items SET deleted = 1, dirty = 1
     WHERE list_id = ? AND book_id = ? AND deleted = 0`,
    [listId, bookId],
  );
}

/**
 * Limits a change to live items of the family's own lists. For other lists the statement matches
 * no row and ends without an error.
 */
const IN_FAMILY_LIST = `deleted = 0
  AND EXISTS (SELECT 1 FROM book_lists l WHERE l.id = list_id AND l.kind = 'family')`;

export async function setListItemNote(
  listId: string,
  bookId: string,
  note: string | null,
  tx?: Sql,
): Promise<void> {
  const db = tx ?? (await getDb());
  const text = trimmedOrNull(note);
  // A null text is stored as null, which removes the note.
  await db.run(
    `UPDATE book_list_items SET note = ?, dirty = 1
     WHERE list_id = ? AND book_id = ? AND ${IN_FAMILY_LIST}`,
    [text && beginning(text, Limits.listNote), listId, bookId],
  );
}

/** Puts the books in this order; others keep their places. */
export async function reorderListItems(listId: string, bookIds: string[], tx?: Sql): Promise<void> {
  const db = tx ?? (await getDb());
  // `wanted.key` is the index from 0, so the first book gets one step and the third gets three.
  // Items already at their position are skipped, which keeps them from being marked as changed.
  // The ids should be distinct, as SQLite would pick either place for a repeated one.
  await db.run(
    `UPDATE book_list_items SET position = (wanted.key + 1) * ${POSITION_STEP}, dirty = 1
     FROM json_each(?) wanted
     WHERE book_id = wanted.value AND list_id = ? AND position <> (wanted.key + 1) * ${POSITION_STEP}
       AND ${IN_FAMILY_LIST}`,
    [JSON.stringify(bookIds), listId],
  );
}

/** The family's own lists that hold every one of the books. */
export async function listIdsContainingAll(bookIds: string[]): Promise<Set<string>> {
  const db = await getDb();
  // Both counts ignore repeats: for the ids a, a, b a list needs 2 different books. No ids give no
  // lists.
  const rows = await db.getAll<{ list_id: string }>(
    `SELECT i.list_id FROM book_list_items i
     JOIN book_lists l ON l.id = i.list_id AND l.kind = 'family' AND l.deleted = 0
     WHERE i.deleted = 0 AND i.book_id IN (SELECT value FROM json_each(?))
     GROUP BY i.list_id HAVING COUNT(DISTINCT i.book_id) = ?`,
    [JSON.stringify(bookIds), new Set(bookIds).size],
  );
  return new Set(rows.map((row) => row.list_id));
}

export const listIdsContainingBook = (bookId: string): Promise<Set<string>> =>
  listIdsContainingAll([bookId]);

/** The family's own lists that hold a volume through its set. */
export async function listIdsCoveringVolume(bookId: string): Promise<Set<string>> {
  const db = await getDb();
  const volume = await db.getFirst<{ parent_id: string }>(
    `SELECT parent_id FROM books WHERE id = ? AND kind = 'volume' AND parent_id <> ''`,
    [bookId],
  );
  // Looks for the set alone, so a list with only the volume itself isn't included. A book that is
  // no volume of a set gives an empty result.
  return volume ? listIdsContainingBook(volume.parent_id) : new Set();
}
