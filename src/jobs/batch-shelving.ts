import { addToShelf } from '@/api/scanning';
import { scopeEpoch } from '@/lib/scope';
import { follow, listenerSet, signal } from '@/lib/signal';
import { isOnShelf } from '@/store/shelf';
import { syncFresh } from '@/sync';

import { noteChildShelfAdds } from './slots';

const AT_ONCE = 4;

interface Batch {
  waiting: string[];
  /** The books that wait, and those that are being put on the shelf right now. */
  pending: Set<string>;
  added: string[];
  /** Books whose request has failed. A sync shows whether they are on the shelf all the same. */
  unsure: string[];
  total: number;
  done: number;
  /** The page that the latest books came from. */
  from: string | null;
}

interface BatchShelveState {
  total: number;
  done: number;
  pending: ReadonlySet<string>;
}

export interface BatchShelved {
  ok: number;
  failed: number;
  from: string | null;
}

const IDLE: BatchShelveState = { total: 0, done: 0, pending: new Set() };

const state = signal(IDLE);
const ended = listenerSet<[BatchShelved]>();
let batch: Batch | null = null;

function tell(): void {
  state.set(
    batch ? { total: batch.total, done: batch.done, pending: new Set(batch.pending) } : IDLE,
  );
}

/** A batch ends when the account or family changes: its books were meant for the former shelf. */
scopeEpoch.subscribe(() => {
  batch = null;
  tell();
});

/** Puts books on the shelf. If a batch is running already, they are added to it. */
export function startBatchShelve(bookIds: string[], from: string | null = null): void {
  const fresh = [...new Set(bookIds)].filter((bookId) => !batch?.pending.has(bookId));
  if (fresh.length === 0) return;
  const joined = batch;
  batch ??= {
    waiting: [],
    pending: new Set(),
    added: [],
    unsure: [],
    total: 0,
    done: 0,
    from: null,
  };
  batch.waiting.push(...fresh);
  fresh.forEach((bookId) => batch!.pending.add(bookId));
  batch.total += fresh.length;
  batch.from = from ?? batch.from;
  tell();
  if (!joined) void run(batch);
}

async function run(mine: Batch): Promise<void> {
  while (mine.waiting.length > 0) {
    const workers = Math.min(AT_ONCE, mine.waiting.length);
    await Promise.all(Array.from({ length: workers }, () => shelve(mine)));
    if (mine !== batch) return;
    await syncFresh().catch(() => undefined);
    const unsure = mine.unsure.splice(0);
    const areThere = await Promise.all(unsure.map((id) => isOnShelf(id).catch(() => false)));
    if (mine !== batch) return;
    mine.added.push(...unsure.filter((_, at) => areThere[at]));
  }
  const { total, from, added } = mine;
  batch = null;
  tell();
  noteChildShelfAdds.call(added).catch(() => undefined);
  ended.call({ ok: added.length, failed: total - added.length, from });
}

async function shelve(mine: Batch): Promise<void> {
  for (let bookId = mine.waiting.shift(); bookId; bookId = mine.waiting.shift()) {
    const isAdded = await addToShelf(bookId).then(
      () => true,
      () => false,
    );
    if (mine !== batch) return;
    (isAdded ? mine.added : mine.unsure).push(bookId);
    mine.pending.delete(bookId);
    mine.done += 1;
    tell();
  }
}

/** Calls the listener at once, and after every change. */
export const subscribeBatchShelve = (listener: (state: BatchShelveState) => void) =>
  follow(state, listener);

export const onBatchShelveDone = ended.add;
