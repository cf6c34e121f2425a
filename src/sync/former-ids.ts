import { renameBooksInInbox } from '@/capsule';
import { parseJson } from '@/lib/json';
import { currentScopeEpoch, onLocalWorkWiped } from '@/lib/scope';
import { type Sql } from '@/store/db';
import { kvGet, kvSet } from '@/store/kv';
import { type WorkKey } from '@/store/reset';

import { tellLocalBookRemapped } from './listeners';
import { type BookRemap, scanDraftSlots, shelfBatchSlots } from './slots';

const KEPT: WorkKey = 'former_book_ids';
const MOST = 500;

const ids = new Map<string, string>();
onLocalWorkWiped(() => ids.clear());

/**
 * The present id of a book. The given one may be a former id, for example one that this phone has
 * made up for a new book.
 */
export const bookIdNow = <T extends string | null | undefined>(id: T): T =>
  ((id && ids.get(id)) ?? id) as T;

/** All ids under which this phone may have stored something about a book, the present one first. */
export const allIdsOf = (id: string): string[] => [
  id,
  ...[...ids].flatMap(([from, to]) => (to === id ? from : [])),
];

async function readKept(tx?: Sql): Promise<BookRemap[]> {
  const kept = parseJson(await kvGet(KEPT, tx));
  return Array.isArray(kept) ? (kept as BookRemap[]) : [];
}

/**
 * Like `bookIdNow`, but reads the database. A sync changes ids there first, and `bookIdNow` only
 * knows them a moment later.
 */
export async function bookIdIn(tx: Sql, id: string): Promise<string> {
  const kept = await readKept(tx);
  return kept.find(({ from }) => from === id)?.to ?? id;
}

/** The id of a book can change more than once. Then its first id leads to the last. */
function joined(before: BookRemap[], remaps: BookRemap[]): BookRemap[] {
  const now = new Map(remaps.map(({ from, to }) => [from, to]));
  return [...before.map(({ from, to }) => ({ from, to: now.get(to) ?? to })), ...remaps];
}

/**
 * Stores former ids in the same transaction that changes them, since the app may end before
 * `tellRenamedBooks` has told everybody.
 */
export async function keepFormerIds(tx: Sql, remaps: BookRemap[]): Promise<void> {
  if (remaps.length === 0) return;
  const kept = joined(await readKept(tx), remaps).slice(-MOST);
  await kvSet(KEPT, JSON.stringify(kept), tx);
}

/** Tells the new ids to all that may hold former ones, such as open pages and the inbox. */
export function tellRenamedBooks(remaps: BookRemap[]): void {
  const known = [...ids].map(([from, to]) => ({ from, to }));
  for (const { from, to } of joined(known, remaps)) ids.set(from, to);
  for (const { from, to } of remaps) {
    scanDraftSlots.rekeyScanDrafts.call(from, to).catch(() => undefined);
  }
  void renameBooksInInbox(bookIdNow);
  tellLocalBookRemapped(remaps);
}

/** Called when the app starts: it may have ended before everything had got the new ids. */
export async function resumeFormerIds(): Promise<void> {
  const epoch = currentScopeEpoch();
  const kept = await readKept();
  if (kept.length === 0 || epoch !== currentScopeEpoch()) return;
  tellRenamedBooks(kept);
  await shelfBatchSlots.rekeyShelfBatches.call(kept);
}
