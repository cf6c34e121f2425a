import { notify } from '@/capsule';
import { Gone } from '@/store/gone';
import { ensureLender } from '@/store/lenders';
import {
  type Bookcase,
  deleteLocation,
  mergeShelfInto,
  renameLocation,
  renameSpot,
  reorderShelfPhotos,
} from '@/store/locations';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { isSure } from '@/ui/questions';

/** A bookcase, lender or spot that the user renames or deletes. */
export interface ChangedPlace {
  kind: 'home' | 'lender' | 'spot';
  id: string;
  /** Empty when the place has no name. */
  name: string;
  /** What the app calls the place, also when it has no name. */
  label: string;
  /** Books that stand there, or that are borrowed from there. */
  count: number;
}

const done = (title: string, detail: string | null = null) => {
  notify(title, { tone: 'success', detail });
  void sync();
};

export async function addLender(text: string): Promise<void> {
  if (!text.trim()) return;
  const { name } = await ensureLender(text);
  done(currentStrings().locationsPage.addedLender(name));
}

/** Renames a place. An empty text removes a spot's name, while other places keep theirs. */
export async function renamePlace({ kind, id, name, label }: ChangedPlace, text: string) {
  const next = text.trim();
  if (next === name || (!next && kind !== 'spot')) return;
  await (kind === 'spot' ? renameSpot : renameLocation)(id, next);
  if (next) done(currentStrings().locationsPage.renamedToast(label, next));
  else void sync();
}

/** Deletes a place if the user agrees. Answers whether the place is gone. */
export async function deletePlace({ kind, id, label, count }: ChangedPlace): Promise<boolean> {
  const { locationsPage: t, shelfSpots } = currentStrings();
  const text = {
    home: t.removeHomeSub,
    lender: t.removeLenderSub,
    spot: shelfSpots.removeSub,
  }[kind](count);
  const asks = { title: t.removeAsk(label), text, label: t.remove, kind: 'destructive' } as const;
  if (!(await isSure(asks))) return false;
  await deleteLocation(id);
  const detail = {
    home: t.removedHomeDetail(count),
    lender: t.removedLenderDetail(count),
    spot: null,
  }[kind];
  done(t.removedToast(label), detail);
  return true;
}

/** Makes `source` a photo of `target` if the user agrees. Answers whether they were merged. */
export async function mergeBookcases(source: Bookcase, target: Bookcase): Promise<boolean> {
  const { locationsPage: t, locationUnnamed } = currentStrings();
  const [from, into] = [source.name || locationUnnamed, target.name || locationUnnamed];
  const text = t.mergeSub(from, into, target.photos.length + 1);
  const asks = { title: t.mergeAsk(from, into), text, label: t.merge };
  if (!(await isSure(asks))) return false;
  if (!(await mergeShelfInto(source.id, target.id))) throw new Gone();
  done(t.mergedToast(from, into));
  return true;
}

export async function reorderPhotos(bookcaseId: string, photoIds: string[]): Promise<void> {
  await reorderShelfPhotos(bookcaseId, photoIds);
  void sync();
}
