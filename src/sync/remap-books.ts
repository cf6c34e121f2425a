import { type Sql } from '@/store/db';
import { bookColumns, SYNCED_TABLES, TABLE_NAMES, type TableName } from '@/store/schema';

import { remapMarks } from './remap-marks';
import { deleteRows } from './remote-rows';
import { type BookRemap } from './slots';

const REFS = TABLE_NAMES.flatMap((table) =>
  bookColumns(table).map((column) => ({ table, column })),
);
const isShared = (table: TableName) => (SYNCED_TABLES as readonly TableName[]).includes(table);
/** Columns of family tables that simply take a book's new id. The shelf has rules of its own. */
const FAMILY_REFS = REFS.filter(
  ({ table, column }) => isShared(table) && (table !== 'family_books' || column !== 'book_id'),
);
/** Columns of tables that aren't shared. If a book's new id already has a row there, that row stays. */
const LOCAL_REFS = REFS.filter(({ table }) => !isShared(table));
/** Tables whose rows are about a book. Other columns only mention one, such as a set's cover. */
const ABOUT_BOOKS = REFS.flatMap(({ table, column }) => (column === 'book_id' ? table : []));

const PAIRS = `(SELECT value ->> 'from' AS old_id, value ->> 'to' AS new_id FROM json_each(?))`;

interface ShelfRow {
  id: string;
  book_id: string;
  created_at: string | null;
  rev: number;
  dirty: number;
  deleted: number;
}

/**
 * Moves all that this phone has noted of these books to their new ids, which may be those of books
 * that it knows already.
 */
export async function remapLocalBooks(tx: Sql, remaps: BookRemap[]): Promise<void> {
  if (remaps.length === 0) return;
  const pairs = JSON.stringify(remaps);
  await remapMarks(tx, remaps);
  await remapShelf(tx, remaps);
  for (const { table, column } of FAMILY_REFS) {
    await tx.run(`UPDATE ${table} SET ${column} = new_id FROM ${PAIRS} WHERE ${column} = old_id`, [
      pairs,
    ]);
  }
  for (const { table, column } of LOCAL_REFS) {
    await tx.run(
      `UPDATE OR IGNORE ${table} SET ${column} = new_id FROM ${PAIRS} WHERE ${column} = old_id`,
      [pairs],
    );
    await tx.run(`DELETE FROM ${table} WHERE ${column} IN (SELECT old_id FROM ${PAIRS})`, [pairs]);
  }
  await deleteRows(
    tx,
    'books',
    remaps.map(({ from }) => from),
  );
}

/**
 * A book has only one shelf row. If its new id has a shelf row already, that row stays as it is. But
 * if that row says that the book has left, and this phone has just scanned the book, it comes back.
 */
async function remapShelf(tx: Sql, remaps: BookRemap[]): Promise<void> {
  const found = await tx.getAll<ShelfRow>(
    `SELECT id, book_id, created_at, rev, dirty, deleted FROM family_books
     WHERE book_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(remaps.flatMap(({ from, to }) => [from, to]))],
  );
  const shelf = new Map(found.map((row) => [row.book_id, row]));
  const gone: string[] = [];
  const moved: (ShelfRow & { from: string })[] = [];
  // Two books may become one. The one that is at home is moved first, so that its row stays.
  const hasLeft = ({ from }: BookRemap) => shelf.get(from)?.deleted ?? 0;
  const atHomeFirst = [...remaps].sort((one, other) => hasLeft(one) - hasLeft(other));
  for (const { from, to } of atHomeFirst) {
    const row = shelf.get(from);
    const there = shelf.get(to);
    if (!row) continue;
    const returns = there?.deleted && !there.dirty && row.dirty && !row.deleted;
    if (there && !returns) {
      gone.push(row.id);
      continue;
    }
    if (there) gone.push(there.id);
    const stays = { ...row, ...there, book_id: to, deleted: row.deleted, dirty: row.dirty };
    moved.push({ ...stays, from: row.id });
    shelf.set(to, stays);
  }
  if (gone.length > 0) await deleteRows(tx, 'family_books', gone);
  if (moved.length > 0) {
    await tx.run(
      `UPDATE family_books SET id = moved.value ->> 'id', book_id = moved.value ->> 'book_id',
         created_at = moved.value ->> 'created_at', rev = moved.value ->> 'rev'
       FROM json_each(?) moved WHERE family_books.id = moved.value ->> 'from'`,
      [JSON.stringify(moved)],
    );
  }
}

/**
 * Deletes books that have left the catalogue, with all that was noted of them. Only changes that
 * are yet to be sent stay. If a book has become another one, everything moves there instead.
 * Returns the moved books that this phone had.
 */
export async function purgeBooks(
  tx: Sql,
  gone: { id: string; into?: string }[],
): Promise<BookRemap[]> {
  if (gone.length === 0) return [];
  const moved = gone.flatMap(({ id, into }) => (into ? { from: id, to: into } : []));
  const bookIds = gone.map(({ id }) => id);
  const known = await tx.getAll<{ id: string }>(
    `SELECT id FROM books WHERE id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(bookIds)],
  );
  await remapLocalBooks(tx, moved);
  const ids = JSON.stringify(bookIds);
  const AMONG = `IN (SELECT value FROM json_each(?))`;
  for (const table of ABOUT_BOOKS) {
    const unsentStay = isShared(table) ? 'dirty = 0 AND ' : '';
    await tx.run(`DELETE FROM ${table} WHERE ${unsentStay}book_id ${AMONG}`, [ids]);
  }
  await tx.run(`DELETE FROM set_members WHERE set_id ${AMONG}`, [ids]);
  await deleteRows(tx, 'books', bookIds);
  return moved.filter(({ from }) => known.some(({ id }) => id === from));
}
