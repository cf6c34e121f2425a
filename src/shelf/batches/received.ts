import { userStrings } from '@/api/languages';
import { type ChildShelfBatch } from '@/api/wire/sync';
import { notify } from '@/capsule';
import { inTurn } from '@/lib/in-turn';
import { parseJson } from '@/lib/json';
import { scopeGuard } from '@/lib/scope';
import { type Book, getBook } from '@/store/books';
import { listChildren } from '@/store/children';
import { kvGet, kvSet } from '@/store/kv';
import { getShelfSetId } from '@/store/set-shelving';
import { shelfStateFor } from '@/store/shelf';
import { type UiStrings } from '@/strings';

const BATCHES = 'child_shelf_batches';
const SEEN = 'child_shelf_batches_seen';
/** How many batches of new books are announced at once. */
const MOST_TOLD = 3;

/**
 * All pages of a sync bring the same batches. If two pages were handled at the same time, both
 * would announce them.
 */
const turn = inTurn();

async function readList<T>(key: string): Promise<T[]> {
  const stored = parseJson(await kvGet(key));
  return Array.isArray(stored) ? stored : [];
}

export async function getCachedShelfBatch(batchId: string): Promise<ChildShelfBatch | null> {
  const batches = await readList<ChildShelfBatch>(BATCHES);
  return batches.find(({ id }) => id === batchId) ?? null;
}

/** Whether the book's set came in the same batch. Then only the set is listed. */
export async function cameWithSet({ id, kind, parent_id }: Book, ids: string[]): Promise<boolean> {
  const sets = [kind === 'volume' && parent_id, await getShelfSetId(id)];
  return sets.some((set) => set && ids.includes(set));
}

interface ShelfBatchCount {
  /** The books that are still on the shelf, without those that came with their set. */
  ids: string[];
  /** How many of them are borrowed from each lender, by the lender's name, which may be empty. */
  lenders: Map<string, number>;
}

export async function countShelfBatch(bookIds: string[]): Promise<ShelfBatchCount> {
  const [states, books] = await Promise.all([
    shelfStateFor(bookIds),
    Promise.all(bookIds.map((id) => getBook(id).catch(() => null))),
  ]);
  const ids: string[] = [];
  const lenders = new Map<string, number>();
  for (const [at, id] of bookIds.entries()) {
    const book = books[at];
    const state = states.get(id);
    if (!book || !state?.onShelf) continue;
    if (await cameWithSet(book, bookIds)) continue;
    ids.push(id);
    if (state.lender !== null) lenders.set(state.lender, (lenders.get(state.lender) ?? 0) + 1);
  }
  return { ids, lenders };
}

function borrowedText({ lenders }: ShelfBatchCount, { capsule }: UiStrings): string | null {
  const [most] = [...lenders].sort(([, a], [, b]) => b - a);
  if (!most) return null;
  const total = [...lenders.values()].reduce((sum, count) => sum + count, 0);
  const name = most[0] || capsule.childShelfLenderUnnamed;
  return capsule.childShelfAddedBorrowed(total, name, lenders.size > 1);
}

/** The books that have left the shelf and are still away. For a set, this is only the set itself. */
async function booksGone(bookIds: string[]): Promise<Book[]> {
  const states = await shelfStateFor(bookIds);
  const gone: Book[] = [];
  for (const id of bookIds) {
    const book = states.get(id)?.onShelf === false && (await getBook(id).catch(() => null));
    if (book && !(await cameWithSet(book, bookIds))) gone.push(book);
  }
  return gone;
}

/** How many titles are named before the text says how many more there are. */
const MOST_NAMED = 4;

function tellGone(books: Book[], child: string, { capsule, common, awayBatch }: UiStrings): void {
  const [first, ...others] = books;
  if (!first) return;
  const titles = books.slice(0, MOST_NAMED).map(({ title }) => common.bookTitle(title));
  const more = books.length > MOST_NAMED ? awayBatch.leaveMore(books.length) : '';
  notify(capsule.childShelfLeft(child, books.length), {
    detail: titles.join(common.listSep) + more,
    // There the parents can put the books back.
    route: others.length > 0 ? '/(tabs)?filter=away' : `/book/${first.id}`,
  });
}

async function announce(batches: ChildShelfBatch[]): Promise<void> {
  const guard = scopeGuard();
  const [children, t] = await guard(Promise.all([listChildren(), userStrings()]));
  const nameOf = (id: string) =>
    children.find((one) => one.id === id)?.name ?? t.capsule.famSomeone;
  // On a book's page, a child takes off one book at a time. All of them make one notice.
  const left = batches.filter((batch) => batch.left);
  for (const child of new Set(left.map(({ child_id }) => child_id))) {
    const ids = left.flatMap(({ child_id, book_ids }) => (child_id === child ? book_ids : []));
    tellGone(await guard(booksGone([...new Set(ids)])), nameOf(child), t);
  }
  const came = batches.filter((batch) => !batch.left);
  for (const { id, child_id, book_ids } of came.slice(0, MOST_TOLD)) {
    const count = await guard(countShelfBatch(book_ids));
    if (count.ids.length === 0) continue;
    notify(t.capsule.childShelfAdded(nameOf(child_id), count.ids.length), {
      detail: borrowedText(count, t) ?? t.capsule.childShelfAddedDetail,
      route: `/shelf-batch/${id}`,
    });
  }
}

/** Stores which books the children have put on the shelf or taken off it, as the service says, and announces new ones. */
export async function adoptChildShelfBatches(
  sent: ChildShelfBatch[] | undefined,
  options: { announce: boolean },
): Promise<void> {
  if (!Array.isArray(sent)) return;
  // Two books of a batch may have turned out to be the same one. Its id then comes twice.
  const batches = sent.map((batch) => ({ ...batch, book_ids: [...new Set(batch.book_ids)] }));
  const guard = scopeGuard();
  await turn(async () => {
    const seen = new Set(await guard(readList<string>(SEEN)));
    await kvSet(BATCHES, JSON.stringify(batches));
    await guard(kvSet(SEEN, JSON.stringify(batches.map(({ id }) => id))));
    const fresh = batches.filter(({ id }) => !seen.has(id));
    if (options.announce && fresh.length > 0) await announce(fresh);
  });
}
