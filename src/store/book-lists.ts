/*
 * Reads and writes the family's own book lists and reads the official ones beside them. Full lists
 * come from `summaries`, which runs its queries side by side and joins their rows in memory by
 * list id; the genre query is built on the same SQL fragment as the counts and covers. Writes only
 * touch rows of kind `family` and set `dirty`, which marks them for sending. A deletion is a flag
 * too, so each read has to filter on `deleted = 0`.
 */
import { type GenreKey, isGenreKey } from '@/constants/genres';
import { Limits } from '@/constants/limits';
import { beginning } from '@/lib/beginning';

import { childOrder } from './children';
import { getDb, newId, type Sql } from './db';
import { mustBeThere } from './gone';
import { kvGet } from './kv';
import { trimmedOrNull } from './patch';

/** Where a list of the service comes from. */
export const LIST_ORIGINS = ['textbook', 'moe', 'award', 'theme', 'editor'] as const;
export type ListOrigin = (typeof LIST_ORIGINS)[number];

/** The kinds of books in a list of the service. */
const LIST_TAGS = ['picture_book', 'bridge', 'chapter', 'english'] as const;
export type ListTag = (typeof LIST_TAGS)[number];

interface ListFollower {
  child_id: string;
  name: string;
  avatar_url: string | null;
}

/** Any list. Fields that only the service's lists have are empty in the family's own. */
export interface ListSummary {
  id: string;
  kind: 'official' | 'family';
  title: string;
  description: string | null;
  /** The ages that the list is meant for. */
  age_min_months: number | null;
  age_max_months: number | null;
  source_list_id: string | null;
  created_at: string;
  sort_key: number;
  origin: ListOrigin | null;
  tags: (GenreKey | ListTag)[];
  starred: boolean;
  followers: ListFollower[];
  /**
   * The newest follow among the children that aren't deleted, or null if there is none.
   */
  followed_at: string | null;
  /**
   * Counts distinct books, so a book with two rows in the list counts once.
   */
  item_count: number;
  on_shelf_count: number;
  covers: string[];
}

const COVERS = 4;

/** A list shows a genre if enough of its books have genres, and enough of those have this one. */
const GENRES = { typedBooks: 3, books: 2, share: 0.3, shown: 3 };

/**
 * The comparison yields 0 or 1 in SQLite, so family lists come before official ones whatever their
 * `sort_key`. A query that uses this order must call the table `l`.
 */
const LIST_ORDER = `l.kind = 'official', l.sort_key, l.created_at DESC, l.rowid DESC`;

/** Reads one list, or all if `id` is null. More lists don't need more queries. */
async function summaries(id: string | null): Promise<ListSummary[]> {
  const db = await getDb();
  const only = id === null ? '' : 'AND l.id = ?';
  const params = id === null ? [] : [id];
  // The optional condition ends the join's ON clause, which lets `listGenres` append another
  // `AND`. Each place that contains it needs its own bound id: the first query below has two, here
  // and in its WHERE, and so passes `params` twice.
  const items = `book_list_items i JOIN book_lists l ON l.id = i.list_id AND l.deleted = 0 ${only}`;

  type ListRow = Omit<ListSummary, 'kind' | 'origin' | 'tags' | 'starred'> &
    Record<'kind' | 'origin' | 'tags', string | null> & { starred: number };
  // The cover query numbers each list's items, keeps the earliest place of each distinct cover and
  // ranks those. Items with the covers same, same, 2.jpg have places 1, 2, 3, and their two covers
  // get ranks 1 and 2. Null and empty covers drop out before the ranking, so they use up none of
  // the places. The cover of a copy on the shelf goes before that of the book.
  const [lists, covers, follows, genres] = await Promise.all([
    db.getAll<ListRow>(
      `SELECT l.id, l.kind, l.title, l.description, l.age_min_months, l.age_max_months,
         l.source_list_id, l.created_at, l.sort_key, l.origin, l.tags,
         EXISTS (SELECT 1 FROM list_stars s WHERE s.list_id = l.id AND s.deleted = 0) AS starred,
         COALESCE(n.items, 0) AS item_count, COALESCE(n.shelved, 0) AS on_shelf_count
       FROM book_lists l LEFT JOIN (
         SELECT i.list_id, COUNT(DISTINCT i.book_id) AS items, COUNT(DISTINCT f.book_id) AS shelved
         FROM ${items} LEFT JOIN family_books f ON f.book_id = i.book_id AND f.deleted = 0
         WHERE i.deleted = 0 GROUP BY i.list_id
       ) n ON n.list_id = l.id
       WHERE l.deleted = 0 ${only} ORDER BY ${LIST_ORDER}`,
      [...params, ...params],
    ),
    db.getAll<{ list_id: string; cover: string }>(
      `SELECT list_id, cover FROM (
         SELECT list_id, cover, ROW_NUMBER() OVER (PARTITION BY list_id ORDER BY MIN(place)) AS no
         FROM (
           SELECT i.list_id, COALESCE(f.cover_url, b.cover_url) AS cover,
             ROW_NUMBER() OVER (PARTITION BY i.list_id ORDER BY i.position, i.created_at) AS place
           FROM ${items} JOIN books b ON b.id = i.book_id
           LEFT JOIN family_books f ON f.book_id = i.book_id AND f.deleted = 0
           WHERE i.deleted = 0
         ) WHERE cover <> '' GROUP BY list_id, cover
       ) WHERE no <= ${COVERS} ORDER BY list_id, no`,
      params,
    ),
    db.getAll<ListFollower & { list_id: string; followed_at: string }>(
      `SELECT f.list_id, f.child_id, c.name, c.avatar_url, MAX(f.created_at) AS followed_at
       FROM list_follows f JOIN children c ON c.id = f.child_id AND c.deleted = 0
       WHERE f.deleted = 0 ${id === null ? '' : 'AND f.list_id = ?'}
       GROUP BY f.list_id, f.child_id ORDER BY ${childOrder('c')}`,
      params,
    ),
    listGenres(items, params),
  ]);

  // A Map keeps the order of insertion, so the lists leave in the order the query gave them.
  const byId = new Map<string, ListSummary>();
  for (const list of lists) {
    const official = list.kind === 'official';
    const tags = official ? (list.tags ?? '').split(',').map((tag) => tag.trim()) : [];
    // The raw row is spread first so that the checked values replace it. An unknown origin becomes
    // null and unknown tags are dropped.
    byId.set(list.id, {
      ...list,
      kind: official ? 'official' : 'family',
      origin: LIST_ORIGINS.find((origin) => official && origin === list.origin) ?? null,
      tags: [
        ...(official ? (genres.get(list.id) ?? []) : []),
        ...tags.filter((tag): tag is ListTag => (LIST_TAGS as readonly string[]).includes(tag)),
      ],
      starred: official && list.starred === 1,
      followers: [],
      followed_at: null,
      covers: [],
    });
  }
  for (const { list_id, cover } of covers) byId.get(list_id)?.covers.push(cover);
  for (const { list_id, followed_at, ...follower } of follows) {
    const list = byId.get(list_id);
    // Follows of a deleted list are still read, but that list is not in the map.
    if (!list) continue;
    list.followers.push(follower);
    if (!list.followed_at || followed_at > list.followed_at) list.followed_at = followed_at;
  }
  return [...byId.values()];
}

/** The genres that each of the service's lists shows, the most frequent first. */
async function listGenres(items: string, params: string[]): Promise<Map<string, GenreKey[]>> {
  const db = await getDb();
  // Only books with a valid, non-empty genre array count as typed. The CASE keeps the JSON
  // functions away from malformed text, where they would raise an error; such books give null and
  // drop out. A genre named twice in one book counts once.
  const rows = await db.getAll<{ list_id: string; genre: string; books: number; typed: number }>(
    `WITH typed AS MATERIALIZED (
       SELECT DISTINCT i.list_id, i.book_id, json_extract(b.insight, '$.genres') AS genres
       FROM ${items} AND l.kind = 'official' JOIN books b ON b.id = i.book_id
       WHERE i.deleted = 0 AND CASE WHEN json_valid(b.insight)
         THEN json_type(b.insight, '$.genres') = 'array' AND json_array_length(b.insight, '$.genres') > 0 END
     )
     SELECT t.list_id, g.value AS genre, COUNT(DISTINCT t.book_id) AS books, n.typed
     FROM typed t, json_each(t.genres) g
     JOIN (SELECT list_id, COUNT(*) AS typed FROM typed GROUP BY list_id) n ON n.list_id = t.list_id
     WHERE g.type = 'text' GROUP BY t.list_id, g.value ORDER BY books DESC, genre`,
    params,
  );
  const byList = new Map<string, GenreKey[]>();
  for (const { list_id, genre, books, typed } of rows) {
    // Up to 6 typed books the minimum of 2 decides, since 0.3 × 6 is 1.8. From 7 on the share
    // does: 0.3 × 7 is 2.1, so 3 books are needed.
    const marks =
      isGenreKey(genre) &&
      typed >= GENRES.typedBooks &&
      books >= GENRES.books &&
      books >= GENRES.share * typed;
    const shown = byList.get(list_id) ?? [];
    // Rows come most frequent first, so the first three that pass are the right ones. A rejected
    // genre uses up no place.
    if (marks && shown.length < GENRES.shown) byList.set(list_id, [...shown, genre]);
  }
  return byList;
}

/** Every list, the family's own first. */
export const listBookLists = (): Promise<ListSummary[]> => summaries(null);

export const getBookList = async (id: string): Promise<ListSummary | null> =>
  (await summaries(id))[0] ?? null;

/** The family's own lists and the ones it starred. */
export async function countBookLists(): Promise<number> {
  const db = await getDb();
  // EXISTS instead of a join, so that several star rows can't count a list twice.
  const row = await db.getFirst<{ count: number }>(
    `SELECT COUNT(*) AS count FROM book_lists l WHERE deleted = 0 AND (kind = 'family'
       OR EXISTS (SELECT 1 FROM list_stars s WHERE s.list_id = l.id AND s.deleted = 0))`,
  );
  return row?.count ?? 0;
}

/** The lists that each child follows. */
export async function listFollowedListTitles(): Promise<
  Map<string, { id: string; title: string }[]>
> {
  const db = await getDb();
  // DISTINCT turns repeated follows of one list by the same child into one title. A child without
  // follows gets no entry in the map.
  const rows = await db.getAll<{ child_id: string; id: string; title: string }>(
    `SELECT DISTINCT f.child_id, l.id, l.title FROM book_lists l
     JOIN list_follows f ON f.list_id = l.id AND f.deleted = 0
     WHERE l.deleted = 0 ORDER BY ${LIST_ORDER}`,
  );
  const byChild = new Map<string, { id: string; title: string }[]>();
  for (const { child_id, ...list } of rows) {
    byChild.set(child_id, [...(byChild.get(child_id) ?? []), list]);
  }
  return byChild;
}

/**
 * Trims before cutting, so that spaces around the title don't use up the limit.
 */
const cutTitle = (title: string) => beginning(title.trim(), Limits.listTitle);

export async function createBookList(
  title: string,
  { description = null }: { description?: string | null } = {},
  tx?: Sql,
): Promise<string> {
  // With `tx`, the insert and the lookup of the user id both run in the caller's transaction.
  const db = tx ?? (await getDb());
  const id = newId();
  await db.run(
    `INSERT INTO book_lists (id, kind, title, description, created_by, dirty)
     VALUES (?, 'family', ?, ?, ?, 1)`,
    [id, cutTitle(title), trimmedOrNull(description), await kvGet('user_id', tx)],
  );
  return id;
}

export async function updateBookList(
  id: string,
  { title, description }: { title?: string; description?: string | null },
): Promise<void> {
  if (title === undefined && description === undefined) return;
  const db = await getDb();
  await mustBeThere('book_lists', id, db);
  // For the description null is a real value that clears it, so a separate 0 or 1 tells whether to
  // change it at all. The title can't be set to null, so there null can mean "keep". An official
  // list matches no row and stays as it is, without an error.
  await db.run(
    `UPDATE book_lists SET title = COALESCE(?, title),
       description = CASE WHEN ? THEN ? ELSE description END, dirty = 1
     WHERE id = ? AND kind = 'family'`,
    [
      title === undefined ? null : cutTitle(title),
      description === undefined ? 0 : 1,
      trimmedOrNull(description ?? null),
      id,
    ],
  );
}

/** Its books and followers need no deletion of their own: they are only shown with the list. */
export async function deleteBookList(id: string): Promise<void> {
  const db = await getDb();
  // The row stays, marked as deleted and dirty, so that the deletion itself can be sent.
  await db.run(`UPDATE book_lists SET deleted = 1, dirty = 1 WHERE id = ? AND kind = 'family'`, [
    id,
  ]);
}
