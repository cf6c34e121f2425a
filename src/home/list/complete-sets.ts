import { bookVolumes, type SetVolume } from '@/api/books';
import { isRecent } from '@/lib/is-recent';
import { parseJson } from '@/lib/json';
import { currentScopeEpoch, onLocalScopeWiped } from '@/lib/scope';
import { saveSharedBooks } from '@/store/catalogue';
import { getDb, type Sql } from '@/store/db';
import { kvGet, kvSet } from '@/store/kv';
import { noteSetMembers } from '@/store/set-members';

import { type FoldedShelf, volumesOf } from '../facts/fold';
import { type ShelfSnapshot } from '../facts/snapshot';

/** The sets looked up since the start of the app. None is looked up twice, even after a failure. */
const asked = new Set<string>();
onLocalScopeWiped(() => asked.clear());

/**
 * The time of the service's last answer about each set. Often it knows no more volumes than the
 * family has; without this note, the app would ask again at every start.
 */
const ANSWERED = 'sets_answered';
const HOLDS_MS = 7 * 86_400_000;

async function recentlyAnswered(tx?: Sql): Promise<Record<string, number>> {
  const stored = (parseJson(await kvGet(ANSWERED, tx)) ?? {}) as Record<string, number>;
  return Object.fromEntries(Object.entries(stored).filter(([, at]) => isRecent(at, HOLDS_MS)));
}

/** The sets of which this phone knows no more books than the family has. */
export function incompleteSets(snapshot: ShelfSnapshot, shelf: FoldedShelf): string[] {
  const { shelfBooks, partialSets, foldSets, catalogVolumeCounts: counts } = snapshot;
  const bare = shelfBooks.filter(
    ({ id, kind }) => kind === 'set' && foldSets.splitSets.has(id) && !counts.get(id),
  );
  return [...partialSets, ...bare]
    .map(({ id }) => id)
    .filter((id) => (counts.get(id) ?? 0) <= volumesOf(shelf, id).length);
}

/** Fetches the sets' lists of volumes and stores them together: the shelf loads again only once. */
export async function completeSets(setIds: string[]): Promise<void> {
  const epoch = currentScopeEpoch();
  const open = setIds.filter((id) => !asked.has(id));
  for (const id of open) asked.add(id);
  if (open.length === 0) return;
  // A failure does no harm: the shelf can be shown without these volumes.
  const orNothing = () => null;
  const answered = await recentlyAnswered().catch(orNothing);
  const answers: [id: string, volumes: SetVolume[]][] = [];
  for (const id of open) {
    const answer = answered?.[id] ? null : await bookVolumes(id).catch(orNothing);
    if (epoch !== currentScopeEpoch()) return;
    if (answer) answers.push([id, answer.volumes ?? []]);
  }
  if (answers.length === 0) return;
  const db = await getDb();
  const keep = db.withTransaction(async (tx) => {
    await saveSharedBooks(
      answers.flatMap(([, volumes]) => volumes),
      tx,
    );
    for (const [id, volumes] of answers) await noteSetMembers(id, volumes, tx);
    const now = Object.fromEntries(answers.map(([id]) => [id, Date.now()]));
    await kvSet(ANSWERED, JSON.stringify({ ...(await recentlyAnswered(tx)), ...now }), tx);
  });
  await keep.catch(orNothing);
}
