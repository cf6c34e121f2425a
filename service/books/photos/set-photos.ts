import { type SetPhotoJob } from '@/api/wire/scanning';

import { type Callers } from '../../core/callers';
import { missing, Refusal } from '../../core/refusal';
import { getRow, patchRow, valuesOf, writeRow } from '../../core/rows';
import { type Service } from '../../core/service';
import { mustBeAllowed } from '../../family/rights';
import { type Book, bookFor, getBook, makeKnown } from '../catalogue';
import { offersInvented } from '../offered';
import { partsOf } from '../set-parts';
import { filedIn, shelfRow } from '../shelf';
import { bookOfPrint } from './find-printed';
import { lookAtPhotos } from './page-evidence';
import { type PhotoJob, photoJobs } from './photo-jobs';
import { printOf } from './printed';
import { canRead, readPrint } from './read-print';

const READING_MS = 8000;
/** The app waits five minutes, so the service gives up a little earlier. */
const LONGEST_MS = 4 * 60_000;
const MOST_PHOTOS = 4;

type Job = PhotoJob<{ setId: string }>;
type Read = Omit<SetPhotoJob, 'id'>;

/** The shelf rows of the family's own set, with those of its books that are away. */
const booksIn = ({ db }: Service, { familyId, about }: Job) =>
  filedIn(db, familyId, about.setId).filter((row) => !row.deleted || valuesOf(row).away_reason);

/** The set that all books in the family's own set are volumes of, if there is one. */
function setOfAll(service: Service, job: Job): Book | undefined {
  const parents = new Set(
    booksIn(service, job).map((row) => bookFor(service.db, job.familyId, row.book_id)?.parent_id),
  );
  const [only] = parents;
  return parents.size === 1 && only ? getBook(service.db, only) : undefined;
}

/**
 * Moves books from the set that the family has made into the catalogue's `set` that they belong to.
 * The family's set stays if several other books are left in it. False when none of its books belongs
 * to the catalogue's set.
 */
function adopt(service: Service, job: Job, set: Book): boolean {
  const { db } = service;
  const { familyId, about } = job;
  const family = getRow(db, familyId, 'family_sets', about.setId);
  // The family's set has ended meanwhile, as when another photo was quicker.
  if (!family || family.deleted) return true;
  const parts = new Set(partsOf(db, familyId, set.id).map(({ id }) => id));
  const rows = booksIn(service, job);
  const its = rows.filter((row) => parts.has(row.book_id));
  const others = rows.filter((row) => !parts.has(row.book_id));
  if (its.length === 0) return false;

  makeKnown(db, familyId, set.id);
  const whole = shelfRow(db, familyId, set.id);
  const place = whole?.deleted === 0 && valuesOf(whole).location_id;
  for (const row of its) {
    // A book that stands in the same place as the set stands with it from now on.
    const follows = !row.deleted && valuesOf(row).location_id === place && { location_id: null };
    patchRow(service, familyId, 'family_books', row.id, { set_id: set.id, ...follows });
  }
  if (others.length > 1) return true;
  for (const { id } of others) patchRow(service, familyId, 'family_books', id, { set_id: null });
  const merged = { ...valuesOf(family), merged_into: set.id };
  writeRow(service, familyId, 'family_sets', family.id, merged, { deleted: true });
  return true;
}

function tell(service: Service, job: Job): Read {
  const { unclear, unread, print } = job.seen;
  if (unclear) return { status: 'failed', error: 'unclear' };
  const seen = print ? bookOfPrint(service, job.familyId, print) : undefined;
  const set = seen?.kind === 'set' ? seen : setOfAll(service, job);
  if (set && adopt(service, job, set)) {
    return { status: 'done', result: { outcome: 'adopted', name: set.title } };
  }
  if (unread === 'busy') return { status: 'failed', error: 'busy' };
  // Without a model that sees, the service can't read real boxes: another photo wouldn't help.
  if (unread && !offersInvented(service)) return { status: 'failed', error: 'unread' };
  if (!seen || seen.kind === 'set') return { status: 'done', result: { outcome: 'unknown' } };
  const { id: book_id, title: book_title } = seen;
  return { status: 'done', result: { outcome: 'single', book_id, book_title } };
}

const setPhotos = photoJobs('set-photo', {
  ms: READING_MS,
  longest: LONGEST_MS,
  read: async (service, { familyId }: Job, photos) => ({
    print: await readPrint(service, familyId, photos, 'box'),
  }),
  end: tell,
});
export const SET_PHOTO_ENDINGS = setPhotos.endings;

/**
 * A family may have made a set by itself that the catalogue has, too. A photo of its box
 * tells which one.
 */
export function setPhotoRoutes({ adult }: Callers, service: Service): void {
  const { db } = service;
  void setPhotos.goOn(service);

  adult.upload<{ id: string }>('/family-sets/:id/photos', async ({ who, param, body }) => {
    mustBeAllowed(service, who, 'inventory');
    const set = getRow(db, who.familyId, 'family_sets', param('id'));
    if (!set || set.deleted) throw missing('set_not_found');
    const tooMany = (n: number) => new Refusal(413, 'set_photo_too_many', { n });
    const looked = await lookAtPhotos(service, who, body, tooMany, MOST_PHOTOS);
    const { sha, images, unclear, entry } = looked;
    const isRead = !entry && !unclear && canRead(service, 'cover');
    const first = { unclear, print: entry && printOf(entry) };
    const about = { setId: set.id };
    return { id: setPhotos.start(service, who, about, sha, first, isRead ? images : []).id };
  });

  adult.get<SetPhotoJob>('/family-sets/photos/:id', ({ who, param }) => {
    const { id, answer } = setPhotos.get(service, who, param('id'));
    return { id, ...(answer ?? { status: 'running' }) };
  });
}
