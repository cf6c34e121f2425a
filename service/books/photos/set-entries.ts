import { type VolumeName } from '@/api/wire/sets';
import { normWork } from '@/lib/same-work';

import { type Entry } from '../../catalogue/entry';
import { type Service } from '../../core/service';
import { type Book } from '../catalogue';
import { entryOf, volumesIn } from './printed';
import { EVERY_ENTRY, offered } from '../offered';
import { volumesOf } from '../set-parts';

/** A title for comparing, without any text in brackets, punctuation, spaces and capitals. */
const said = (title: string) => normWork(title.replace(/[(（].*?[)）]/g, ''));

/** The invented book that `book` is, by its id or number, a photo of it or, for a set, its title. */
export const setEntryOf = (
  service: Service,
  book: Book,
  seen: string | null = null,
): Entry | undefined =>
  entryOf(book, seen) ??
  offered(service, EVERY_ENTRY).find(
    ({ kind, title }) => kind === 'set' && said(book.title).startsWith(said(title)),
  );

/** Volumes that a set should have, and that nobody has listed yet. */
export const lackingVolumes = (
  service: Service,
  familyId: string,
  book: Book,
  entry: Entry | undefined,
): VolumeName[] => notListed(service, familyId, book, entry ? volumesIn(entry) : []);

export function notListed(
  { db }: Service,
  familyId: string,
  book: Book,
  volumes: VolumeName[],
): VolumeName[] {
  const there = new Set(volumesOf(db, familyId, book.id).map(({ title }) => said(title)));
  return volumes.filter(({ title }) => !there.has(said(title)));
}
