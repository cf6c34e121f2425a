import { type ConfirmedVolumes, type VolumeName } from '@/api/wire/sets';

import { type Service } from '../../core/service';
import { addVolumes } from '../add-volumes';
import { bringVolumes } from '../bring-home';
import { type Book, updateBook } from '../catalogue';
import { type Contributor } from '../ledger';
import { ownCopy } from '../same-book/merge-books';
import { volumesOf } from '../set-parts';
import { onShelf } from '../shelf';
import { titleKey } from '../title-keys';

/** The volumes that the set doesn't have yet, each title once. */
export function newVolumes(
  { db }: Service,
  familyId: string,
  setId: string,
  volumes: VolumeName[],
): VolumeName[] {
  const there = volumesOf(db, familyId, setId);
  const titles = [...there, ...volumes].map(({ title }) => titleKey(title));
  return volumes.filter(
    (_, at) => titles.indexOf(titles[there.length + at]!) === there.length + at,
  );
}

/**
 * The family's book turns out to be a set of these volumes, or its set gets some that it lacks. They
 * also go on the shelf, if the set and all volumes that it had so far are there.
 */
export function listVolumes(
  service: Service,
  who: Contributor,
  book: Book,
  volumes: VolumeName[],
): ConfirmedVolumes {
  const { db } = service;
  const { familyId } = who;
  const set = ownCopy(service, familyId, book);
  const isSet = set.kind === 'set';
  const parts = [set, ...volumesOf(db, familyId, set.id)];
  const isWhole = parts.every(({ id }) => onShelf(db, familyId, id));
  if (!isSet) updateBook(db, set.id, { kind: 'set' });
  const { books, queued } = addVolumes(service, who, set, volumes);
  if (isWhole) bringVolumes(service, familyId, set.id);
  return { [isSet ? 'added' : 'split']: books.length, queued };
}
