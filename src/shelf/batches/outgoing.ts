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

/** Scans, syncs and renamings change the queue one after another. */
function change(by: (queue: ShelfBatch[]) => ShelfBatch[] | Promise<ShelfBatch[]>): Promise<void> {
  const guard = scopeGuard();
  return turn(async () => {
    const before = await guard(read());
    const after = await guard(Promise.resolve(by(before)));
    if (after !== before) await kvSet(QUEUE, JSON.stringify(after));
  });
}

/** What a child has put on the shelf and its parents have not heard of; an open visit goes on. */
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

/** Books that were known under an id of this phone only are told by the one that holds. */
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

/** One visit of the camera page, whose books are told together. */
export interface ShelfSession {
  /** Of its batch, which the next start sends if the app ends before the visit. */
  id: string;
  /** What was on the shelf before. */
  before: ReadonlySet<string>;
  /** What has been shelved there: a sync also brings what others have scanned meanwhile. */
  handled: Set<string>;
}

const open = new Set<ShelfSession>();
onLocalScopeWiped(() => open.clear());

/** The queue with this batch as the newest, in place of what was stored of it before. */
function withBatch(queue: ShelfBatch[], id: string, bookIds: string[]): ShelfBatch[] {
  const others = queue.filter((batch) => batch.id !== id);
  const book_ids = [...new Set(bookIds)].filter(Boolean);
  return book_ids.length > 0 ? [...others, { id, book_ids }].slice(-MOST_WAITING) : others;
}

/**
 * Counts a book with the visit of the camera page, if there is one. An empty box that was at home before
 * counts for what comes back with it.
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

/** On a child's phone, keeps for the parents what came onto the shelf. */
export async function noteChildShelfAdds(bookIds: string[]): Promise<void> {
  if (open.size > 0) return bookIds.forEach((bookId) => noteInSession(bookId));
  await change(async (queue) =>
    (await isChildDevice()) ? withBatch(queue, newId(), bookIds) : queue,
  );
}

/** Holds the news back until the session ends; none where a child may not take stock. */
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
  // What the service has had before is a parent's, and was only moved here.
  const made = unsent.filter((row) => !row.client_rev);
  const ids = [...handled, ...made.map((row) => row.book_id as string)];
  const now = await Promise.all(ids.map((id) => bookIdIn(db, id)));
  // With a box comes what had left it.
  const rows = await shelfRowsOf(now);
  // The row of a book that the service has shelved may still be on its way.
  return [...new Set([...now, ...rows.keys()])].filter(
    (id) => !before.has(id) && !rows.get(id)?.deleted,
  );
}

/**
 * Tells what the session brought, and answers whether there was anything: then it is time to sync.
 * The session may still be beginning. It lasts until `additions` has settled, the last of what was
 * under way when the page closed.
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
