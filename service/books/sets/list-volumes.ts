import { type ConfirmedVolumes, type VolumeName } from '@/api/wire/sets';
import { normWork } from '@/lib/same-work';

import { type Service } from '../../core/service';
import { addVolumes } from '../add-volumes';
import { bringVolumes } from '../bring-home';
import { type Book, makeKnown, updateBook } from '../catalogue';
import { type Contributor } from '../ledger';
import { mergeBook } from '../merge-books';
import { volumesOf } from '../set-parts';
import { onShelf } from '../shelf';
import { familiesWith, takeAsOwn } from '../who-has';

/** Those that the set lacks, each once. */
export function newVolumes(
  { db }: Service,
  familyId: string,
  setId: string,
  volumes: VolumeName[],
): VolumeName[] {
  const there = volumesOf(db, familyId, setId);
  const titles = [...there, ...volumes].map(({ title }) => normWork(title) || title);
  return volumes.filter(
    (_, at) => titles.indexOf(titles[there.length + at]!) === there.length + at,
  );
}

/** Whoever has the set gets what `change` puts into it, and on the shelf where nothing of it is missing. */
export function forAllWith<T>(service: Service, setId: string, change: () => T): T {
  const { db } = service;
  const families = familiesWith(db, setId);
  const complete = families.filter((one) =>
    volumesOf(db, one, setId).every(({ id }) => onShelf(db, one, id)),
  );
  const changed = change();
  for (const familyId of families) {
    const parts = volumesOf(db, familyId, setId);
    for (const { id } of parts) makeKnown(db, familyId, id);
    // It may have listed them before the box had its name, for itself.
    for (const own of parts.filter(({ family_id }) => family_id)) {
      const same = parts.find((one) => !one.family_id && one.title_key === own.title_key);
      if (same) mergeBook(service, familyId, own.id, same.id);
    }
    const isWhole = complete.includes(familyId) && onShelf(db, familyId, setId);
    if (isWhole) bringVolumes(service, familyId, setId);
  }
  return changed;
}

/** A book turns out to be a set of these volumes, or a set gets some that it lacks. */
export function listVolumes(
  service: Service,
  who: Contributor,
  book: Book,
  volumes: VolumeName[],
): ConfirmedVolumes {
  const set = takeAsOwn(service, who.familyId, book);
  const isSet = set.kind === 'set';
  if (!isSet) updateBook(service.db, set.id, { kind: 'set' });
  const { books, queued } = forAllWith(service, set.id, () =>
    addVolumes(service, who, set, volumes),
  );
  return { [isSet ? 'added' : 'split']: books.length, queued };
}
