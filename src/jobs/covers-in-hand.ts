import { inTurn } from '@/lib/in-turn';
import { scopeGuard } from '@/lib/scope';
import { kvDel, kvGet, kvSet } from '@/store/kv';

import { addCoverTask, listCoverTasks, resumeCoverJobs } from './cover-jobs';
import { type CoverTask } from './cover-task';
import { jobStore, storedRecords } from './job-store';
import { KEPT_PHOTO } from './page-photos';

type CoverInHand = Omit<CoverTask, 'at'>;

/**
 * In a browser the address of a photo can be the whole photo, as text. Such a photo is stored once,
 * in an entry of its own, and not again with every change of the list.
 */
const isText = (photoUri: string | null): photoUri is string => !!photoUri?.startsWith('data:');

/** The covers of an open scan screen, stored in case the app ends or the browser reloads the page. */
const store = jobStore<CoverInHand>({
  key: 'covers_in_hand',
  read: (stored) => storedRecords(stored) as unknown as CoverInHand[],
  write: (covers) =>
    covers.map((cover) => (isText(cover.photoUri) ? { ...cover, photoUri: null } : cover)),
  isLoss: () => false,
});

interface Known {
  id: string;
}
const without = <T extends Known>(some: readonly T[], others: readonly Known[]): T[] =>
  some.filter(({ id }) => others.every((other) => other.id !== id));

const keeping = inTurn();

/** Stores the covers of a scan screen. They replace `before`, those that it stored last time. */
export function keepInHand(covers: CoverInHand[], before: readonly Known[]): Promise<void> {
  const guard = scopeGuard();
  return keeping(async () => {
    const all = await guard(store.list());
    for (const { id, photoUri } of covers) {
      const isKept = all.some((other) => other.id === id && other.photoUri === photoUri);
      if (isText(photoUri) && !isKept) await guard(kvSet(KEPT_PHOTO + id, photoUri));
    }
    const now = [...covers, ...without(all, before)];
    await store.change(() => now);
    for (const { id } of without(all, now)) await kvDel(KEPT_PHOTO + id);
  });
}

async function withPhoto(cover: CoverInHand): Promise<CoverInHand> {
  return { ...cover, photoUri: cover.photoUri ?? (await kvGet(KEPT_PHOTO + cover.id)) };
}

/** Covers that were on a scan screen when the app ended are identified in the background. */
export async function resumeCoversInHand(): Promise<void> {
  const guard = scopeGuard();
  const [left, tasks] = await guard(Promise.all([keeping(store.list), listCoverTasks()]));
  if (left.length === 0) return;
  const unknown = without(left, tasks);
  await addCoverTask(...(await guard(Promise.all(unknown.map(withPhoto)))));
  await keepInHand([], left);
  await resumeCoverJobs();
}
