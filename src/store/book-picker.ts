import { PENDING_TITLE } from '@/lib/book-title';
import { formOfName, holds, searchForm, typedIsbn } from '@/lib/search-tokens';

import { getDb } from './db';
import { NOT_DECLINED } from './wishlist';

/** A book that the family could put on a list: one it has, or one it wishes for. */
export interface PickableBook {
  id: string;
  title: string;
  author: string | null;
  cover_url: string | null;
  kind: string;
  parent_id: string | null;
  /** For a volume: the title of its set, and how many volumes the set has. */
  set_title: string | null;
  set_count: number;
  on_shelf: boolean;
}

/** What the picker offers before anything is typed; each book stands in one group only. */
export interface PickableGroups {
  wished: PickableBook[];
  related: PickableBook[];
  shelved: PickableBook[];
  read: PickableBook[];
  total: number;
}

export const PICK_GROUP_SIZE = 30;
const MOST_WISHED = 100;
const MOST_RELATED = 50;
const MOST_FOUND = 300;
const EVERY = -1;

const WISHED = `SELECT book_id FROM wishlist WHERE deleted = 0 AND ${NOT_DECLINED}`;

/** The family's books and wishes, without those that are not identified yet. */
const PICKABLE = `books b LEFT JOIN family_books f ON f.book_id = b.id AND f.deleted = 0
  WHERE b.id IN (SELECT book_id FROM family_books WHERE deleted = 0 UNION ${WISHED})
    AND b.title <> '${PENDING_TITLE}' AND b.kind IN ('single', 'set', 'volume')
    AND b.meta_source IS NOT 'volume_pending'`;

type Picked = Omit<PickableBook, 'on_shelf' | 'set_title' | 'set_count'> & {
  isbn: string | null;
  on_shelf: number;
};

async function pick(filter: string, order: string, params: (string | number)[]): Promise<Picked[]> {
  const db = await getDb();
  return db.getAll<Picked>(
    `SELECT b.id, b.title, b.author, b.isbn, COALESCE(f.cover_url, b.cover_url) AS cover_url, b.kind,
       b.parent_id, f.id IS NOT NULL AS on_shelf
     FROM ${PICKABLE} ${filter} ORDER BY ${order} LIMIT ?`,
    params,
  );
}

/** Adds to each volume the title and the size of its set. */
async function withSets(books: Picked[]): Promise<PickableBook[]> {
  const db = await getDb();
  const sets = await db.getAll<{ id: string; title: string | null; count: number }>(
    `SELECT v.parent_id AS id, s.title, COUNT(*) AS count
     FROM books v LEFT JOIN books s ON s.id = v.parent_id
     WHERE v.kind = 'volume' AND v.parent_id IN (SELECT value FROM json_each(?))
     GROUP BY v.parent_id`,
    [JSON.stringify(books.map((book) => book.parent_id))],
  );
  const byId = new Map(sets.map((set) => [set.id, set]));
  return books.map((book) => {
    const set = book.kind === 'volume' ? byId.get(book.parent_id ?? '') : undefined;
    return {
      ...book,
      on_shelf: book.on_shelf === 1,
      set_title: set?.title ?? null,
      set_count: set?.count ?? 0,
    };
  });
}

/** Searches titles, authors and ISBNs; an empty text finds every pickable book. */
export async function listPickableBooks(text: string): Promise<PickableBook[]> {
  const wanted = typedIsbn(text) ?? searchForm(text.trim());
  const all = await pick('', `f.id IS NULL, b.title`, [EVERY]);
  const found = all.filter(({ title, author, isbn }) =>
    [title, author ?? '', isbn ?? ''].some((one) => holds(formOfName(one), wanted)),
  );
  return withSets(found.slice(0, MOST_FOUND));
}

export async function listPickableGroups(relatedIds: string[]): Promise<PickableGroups> {
  const related = JSON.stringify(relatedIds.slice(0, MOST_RELATED));
  const [relatedBooks, wishedBooks, shelvedBooks, readBooks, total] = await Promise.all([
    pick(
      `AND b.id IN (SELECT value FROM json_each(?))`,
      `(SELECT MIN(key) FROM json_each(?) WHERE value = b.id)`,
      [related, related, MOST_RELATED],
    ),
    pick(
      `AND f.id IS NULL`,
      `(SELECT MAX(created_at) FROM wishlist
        WHERE book_id = b.id AND deleted = 0 AND ${NOT_DECLINED}) DESC`,
      [MOST_WISHED],
    ),
    pick(`AND f.id IS NOT NULL AND b.kind <> 'volume'`, `f.created_at DESC, f.rowid DESC`, [
      PICK_GROUP_SIZE,
    ]),
    pick(
      `AND b.id IN (SELECT book_id FROM reading_logs WHERE deleted = 0)`,
      `(SELECT MAX(read_at) FROM reading_logs WHERE book_id = b.id AND deleted = 0) DESC`,
      [PICK_GROUP_SIZE],
    ),
    countPickableBooks(),
  ]);

  // A book that fits several groups is shown in the one that claims it first.
  const groupOf = new Map<string, keyof PickableGroups>();
  const claim = (group: keyof PickableGroups, books: Picked[]) =>
    books.filter(({ id }) => !groupOf.has(id) && groupOf.set(id, group));
  const books = await withSets([
    ...claim('related', relatedBooks),
    ...claim('wished', wishedBooks),
    ...claim('shelved', shelvedBooks),
    ...claim('read', readBooks),
  ]);
  const inGroup = (group: keyof PickableGroups) =>
    books.filter((book) => groupOf.get(book.id) === group);
  return {
    wished: inGroup('wished'),
    related: inGroup('related'),
    shelved: inGroup('shelved'),
    read: inGroup('read'),
    total,
  };
}

export async function countPickableBooks(): Promise<number> {
  const db = await getDb();
  const row = await db.getFirst<{ count: number }>(`SELECT COUNT(*) AS count FROM ${PICKABLE}`);
  return row?.count ?? 0;
}
