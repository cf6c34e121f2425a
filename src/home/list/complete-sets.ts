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

/** Each set is asked for once in a run of the app, whatever the answer. */
const asked = new Set<string>();
onLocalScopeWiped(() => asked.clear());

/** Of many sets the catalogue knows no more than the family has: later starts needn't ask again. */
const ANSWERED = 'sets_answered';
const HOLDS_MS = 7 * 86_400_000;

async function recentlyAnswered(tx?: Sql): Promise<Record<string, number>> {
  const stored = (parseJson(await kvGet(ANSWERED, tx)) ?? {}) as Record<string, number>;
  return Object.fromEntries(Object.entries(stored).filter(([, at]) => isRecent(at, HOLDS_MS)));
}

/** The sets of which no more is known here than what the family has of them. */
export function incompleteSets(snapshot: ShelfSnapshot, shelf: FoldedShelf): string[] {
  const { shelfBooks, partialSets, foldSets, catalogVolumeCounts: counts } = snapshot;
  const bare = shelfBooks.filter(
    ({ id, kind }) => kind === 'set' && foldSets.splitSets.has(id) && !counts.get(id),
  );
  return [...partialSets, ...bare]
    .map(({ id }) => id)
    .filter((id) => (counts.get(id) ?? 0) <= volumesOf(shelf, id).length);
}

/** Fetches what the catalogue knows of the sets' books; the shelf hears of all of it at once. */
export async function completeSets(setIds: string[]): Promise<void> {
  const epoch = currentScopeEpoch();
  const open = setIds.filter((id) => !asked.has(id));
  for (const id of open) asked.add(id);
  if (open.length === 0) return;
  // The shelf stands without them too.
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
