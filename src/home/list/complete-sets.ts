import { bookVolumes } from '@/api/books';
import { currentScopeEpoch, onLocalScopeWiped } from '@/lib/scope';
import { saveSharedBooks } from '@/store/catalogue';
import { getDb } from '@/store/db';
import { noteSetMembers } from '@/store/set-members';

import { type FoldedShelf, volumesOf } from '../facts/fold';
import { type ShelfSnapshot } from '../facts/snapshot';

/** Each set is asked for once in a run of the app, whatever the answer. */
const asked = new Set<string>();
onLocalScopeWiped(() => asked.clear());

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

/** Fetches what the catalogue knows of the sets' books; what is stored reaches the shelf as a change. */
export async function completeSets(setIds: string[]): Promise<void> {
  const epoch = currentScopeEpoch();
  const open = setIds.filter((id) => !asked.has(id));
  for (const id of open) asked.add(id);
  for (const id of open) {
    try {
      const { volumes = [] } = await bookVolumes(id);
      if (epoch !== currentScopeEpoch()) return;
      const db = await getDb();
      await db.withTransaction(async (tx) => {
        await saveSharedBooks(volumes, tx);
        await noteSetMembers(id, volumes, tx);
      });
    } catch {
      // The shelf stands without them too.
    }
  }
}
