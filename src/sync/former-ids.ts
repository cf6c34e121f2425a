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

/** The id of a book that may have been made on this phone, under which it is found now. */
export const bookIdNow = <T extends string | null | undefined>(id: T): T =>
  ((id && ids.get(id)) ?? id) as T;

/** What this phone may have stored a book's things under: the id as it is now comes first. */
export const allIdsOf = (id: string): string[] => [
  id,
  ...[...ids].flatMap(([from, to]) => (to === id ? from : [])),
];

async function readKept(tx?: Sql): Promise<BookRemap[]> {
  const kept = parseJson(await kvGet(KEPT, tx));
  return Array.isArray(kept) ? (kept as BookRemap[]) : [];
}

/** The same within a transaction: a sync may have renamed the book, and nobody has heard of it yet. */
export async function bookIdIn(tx: Sql, id: string): Promise<string> {
  const kept = await readKept(tx);
  return kept.find(({ from }) => from === id)?.to ?? id;
}

/** A book can be renamed more than once: its first id leads to the last. */
function joined(before: BookRemap[], remaps: BookRemap[]): BookRemap[] {
  const now = new Map(remaps.map(({ from, to }) => [from, to]));
  return [...before.map(({ from, to }) => ({ from, to: now.get(to) ?? to })), ...remaps];
}

/** Belongs to the transaction that renames the books: the app may end before everybody has heard. */
export async function keepFormerIds(tx: Sql, remaps: BookRemap[]): Promise<void> {
  if (remaps.length === 0) return;
  const kept = joined(await readKept(tx), remaps).slice(-MOST);
  await kvSet(KEPT, JSON.stringify(kept), tx);
}

/** Whoever holds the former id of a book hears of the new one. */
export function tellRenamedBooks(remaps: BookRemap[]): void {
  const known = [...ids].map(([from, to]) => ({ from, to }));
  for (const { from, to } of joined(known, remaps)) ids.set(from, to);
  for (const { from, to } of remaps) {
    scanDraftSlots.rekeyScanDrafts.call(from, to).catch(() => undefined);
  }
  void renameBooksInInbox(bookIdNow);
  tellLocalBookRemapped(remaps);
}

/** After a restart: for what was stored under a former id when the app ended. */
export async function resumeFormerIds(): Promise<void> {
  const epoch = currentScopeEpoch();
  const kept = await readKept();
  if (kept.length === 0 || epoch !== currentScopeEpoch()) return;
  tellRenamedBooks(kept);
  await shelfBatchSlots.rekeyShelfBatches.call(kept);
}
