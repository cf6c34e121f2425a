import { getMyAccess } from '@/api/access';
import { type ShelfBatch } from '@/api/wire/sync';
import { inBackground } from '@/lib/in-background';
import { inTurn } from '@/lib/in-turn';
import { parseJson } from '@/lib/json';
import { onLocalScopeWiped, scopeGuard } from '@/lib/scope';
import { getDb, newId } from '@/store/db';
import { collectDirty } from '@/store/dirty-rows';
import { kvGet, kvSet } from '@/store/kv';
import { type WorkKey } from '@/store/reset';
import { listShelfBookIds } from '@/store/shelf';
import { shelfRowsOf } from '@/store/shelf-undo';
import { bookIdIn, bookIdNow, type BookRemap } from '@/sync';

import { isChildDevice } from '../child-device';

const QUEUE: WorkKey = 'child_shelf_out';
const MOST_WAITING = 20;
const MOST_STEPS = 8;

const turn = inTurn();

async function read(): Promise<ShelfBatch[]> {
  const stored = parseJson(await kvGet(QUEUE));
  return Array.isArray(stored) ? (stored as ShelfBatch[]) : [];
}

/** Changes the queue. Scans and syncs may do so at the same time, so each change waits its turn. */
function change(by: (queue: ShelfBatch[]) => ShelfBatch[] | Promise<ShelfBatch[]>): Promise<void> {
  const guard = scopeGuard();
  return turn(async () => {
    const before = await guard(read());
    const after = await guard(Promise.resolve(by(before)));
    if (after !== before) await kvSet(QUEUE, JSON.stringify(after));
  });
}

/**
 * What a child has put on the shelf and the service hasn't heard of. The books of an open visit of
 * the scanner are left out until the visit ends.
 */
export const pendingShelfBatches = (): Promise<ShelfBatch[]> =>
  turn(async () => {
    const held = new Set([...open].map(({ id }) => id));
    return (await read()).filter(({ id }) => !held.has(id));
  });

export async function ackShelfBatches(sent: ShelfBatch[]): Promise<void> {
  if (sent.length === 0) return;
  const ids = new Set(sent.map(({ id }) => id));
  await change((queue) => queue.filter(({ id }) => !ids.has(id)));
}

/** Gives the books in the queue their new ids, since other phones may not know the former ones. */
export async function rekeyShelfBatches(remaps: BookRemap[]): Promise<void> {
  const next = new Map(remaps.map(({ from, to }) => [from, to]));
  const idNow = (id: string) => {
    let now = id;
    for (let step = 0; step < MOST_STEPS && next.has(now); step += 1) now = next.get(now)!;
    return now;
  };
  await change((queue) =>
    queue.some(({ book_ids: ids }) => ids.some((id) => next.has(id)))
      ? queue.map(({ id, book_ids: ids }) => ({ id, book_ids: [...new Set(ids.map(idNow))] }))
      : queue,
  );
}

/** One visit of the scanner. The parents hear of all its books at once. */
interface ShelfSession {
  /** The id of the visit's batch. If the app ends during the visit, the next start sends it. */
  id: string;
  /** The books that were on the shelf before the visit. */
  before: ReadonlySet<string>;
  /** The books that this visit has shelved, without those that a sync brings in the meantime. */
  handled: Set<string>;
}

const open = new Set<ShelfSession>();
onLocalScopeWiped(() => open.clear());

/** The queue with this batch at its end. It replaces an earlier state of the same batch. */
function withBatch(queue: ShelfBatch[], id: string, bookIds: string[]): ShelfBatch[] {
  const others = queue.filter((batch) => batch.id !== id);
  const book_ids = [...new Set(bookIds)].filter(Boolean);
  return book_ids.length > 0 ? [...others, { id, book_ids }].slice(-MOST_WAITING) : others;
}

/**
 * Adds a book to the open visit of the scanner, if there is one. `isNew` is false for a book that
 * was on the shelf before its scan. Such a book still counts if it stood there before the visit: it
 * may be an empty box whose volumes come back now. Otherwise a sync may have brought it during the
 * visit, and it is left out.
 */
export const noteInSession = (bookId: string, isNew = true): void =>
  open.forEach((session) => {
    const { id, before, handled } = session;
    if (!isNew && !before.has(bookId)) return;
    handled.add(bookId);
    const added = [...handled].filter((one) => !before.has(one)).map(bookIdNow);
    const kept = change((queue) => (open.has(session) ? withBatch(queue, id, added) : queue));
    inBackground('shelf', kept);
  });

/** On a child's phone, notes which books came onto the shelf, for the parents to hear of. */
export async function noteChildShelfAdds(bookIds: string[]): Promise<void> {
  if (open.size > 0) return bookIds.forEach((bookId) => noteInSession(bookId));
  await change(async (queue) =>
    (await isChildDevice()) ? withBatch(queue, newId(), bookIds) : queue,
  );
}

/**
 * Opens a visit of the scanner, which holds its news back until it ends. Null on a grown-up's phone,
 * and if the child may not change the shelf.
 */
export async function beginShelfSession(): Promise<ShelfSession | null> {
  const guard = scopeGuard();
  const access = await getMyAccess().catch(() => null);
  if (!access?.isChild || !access.perms.inventory) return null;
  const before = new Set(await guard(listShelfBookIds()));
  const session = { id: newId(), before, handled: new Set<string>() };
  open.add(session);
  return session;
}

async function addedIn({ before, handled }: ShelfSession): Promise<string[]> {
  const [db, { family_books: unsent = [] }] = await Promise.all([getDb(), collectDirty()]);
  // Rows without a revision were made on this phone. Others may be a parent's, and the child has
  // only moved the book.
  const made = unsent.filter((row) => !row.client_rev);
  const ids = [...handled, ...made.map((row) => row.book_id as string)];
  const now = await Promise.all(ids.map((id) => bookIdIn(db, id)));
  // For a box, these include its volumes, which may have come back with it.
  const rows = await shelfRowsOf(now);
  // A book without a row counts, too: the service may have shelved it, and the row is on its way.
  return [...new Set([...now, ...rows.keys()])].filter(
    (id) => !before.has(id) && !rows.get(id)?.deleted,
  );
}

/**
 * Ends a visit of the scanner, so that the next sync sends its news. Returns whether there is any.
 * `begun` may still be a promise. Books that are being added while the page closes belong to the
 * visit, too: it waits until `additions` has settled.
 */
export async function endShelfSession(
  begun: ShelfSession | null | Promise<ShelfSession | null>,
  additions?: Promise<unknown>,
): Promise<boolean> {
  const session = await begun;
  await additions?.catch(() => {});
  if (!session) return false;
  let added: string[] = [];
  await change(async (queue) => {
    if (!open.delete(session)) return queue;
    added = await addedIn(session);
    return withBatch(queue, session.id, added);
  });
  return added.length > 0;
}
