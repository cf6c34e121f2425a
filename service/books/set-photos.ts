/*
 * Lets a family photograph the box of a set that it has put together itself, and replaces that set
 * with the catalogue's if one is recognised. Uploading starts a job and returns its id, with which
 * the second route asks for the answer. The job's reading step looks for a catalogue set, first by
 * the photo and then by the books already filed, and moves those books over.
 */
import { type SetPhotoJob } from '@/api/wire/scanning';

import { idOf } from '../catalogue/books';
import { type Callers } from '../core/callers';
import { missing, Refusal } from '../core/refusal';
import { type Service } from '../core/service';
import { mustBeAllowed } from '../family/rights';
import { getRow, liveRows, patchRow, valuesOf, writeRow } from '../sync/rows';
import { type Book, getBook, makeKnown } from './catalogue';
import { lookAtPhotos } from './page-evidence';
import { type PhotoJob, photoJobs } from './photo-jobs';

const READING_MS = 8000;
const MOST_PHOTOS = 4;

type Job = PhotoJob<{ setId: string }>;
type Read = Omit<SetPhotoJob, 'id'>;

/** The set of which every book in the family's own one is a volume. */
function setOfAll(service: Service, { familyId, about }: Job): Book | undefined {
  const filed = liveRows(service.db, familyId, 'family_books').filter(
    (row) => row.set_id === about.setId,
  );
  // Books without a parent count too. Parents A and A give one set, A and null give none, and
  // neither does an empty set or one whose books all lack a parent.
  const parents = new Set(filed.map((row) => getBook(service.db, String(row.book_id))?.parent_id));
  const [only] = parents;
  return parents.size === 1 && only ? getBook(service.db, only) : undefined;
}

/** The family's own set gives way to the catalogue's, with all that is filed in it. */
function adopt(service: Service, { familyId, about }: Job, set: Book): void {
  const { db } = service;
  const from = about.setId;
  const row = getRow(db, familyId, 'family_sets', from);
  // A set that is already deleted, for instance by an earlier adoption, has nothing left to move.
  if (!row || row.deleted) return;
  makeKnown(db, familyId, set.id);
  const books = liveRows(db, familyId, 'family_books');
  // Stays undefined if the catalogue's set isn't on the family's shelf. No book's place is cleared
  // then.
  const place = books.find((book) => book.book_id === set.id)?.location_id;
  for (const { id, set_id, location_id } of books) {
    if (set_id !== from) continue;
    // What stands where the set does stands with it from now on.
    const follows = location_id === place && { location_id: null };
    // With the set in place A, a book in A loses its own place, while one in B keeps it. When the
    // places differ, "follows" is false and spreading it adds nothing.
    patchRow(service, familyId, 'family_books', id, { set_id: set.id, ...follows });
  }
  // The deleted row keeps its values and names its successor, so that whoever still refers to the
  // old set can find the new one.
  const merged = { ...valuesOf(row), merged_into: set.id };
  writeRow(service, familyId, 'family_sets', from, merged, { deleted: true });
}

function read(service: Service, job: Job): Read {
  if (job.seen.unclear) return { status: 'failed', error: 'unclear' };
  const seen = job.seen.key ? getBook(service.db, idOf(job.seen.key)) : undefined;
  // A set seen in the photo goes before what the filed books suggest. A photo of a single book, or
  // of nothing known, falls back on them.
  const set = seen?.kind === 'set' ? seen : setOfAll(service, job);
  if (set) {
    adopt(service, job, set);
    return { status: 'done', result: { outcome: 'adopted', name: set.title } };
  }
  // From here on no set was found, so whatever was seen is a single book.
  if (!seen) return { status: 'done', result: { outcome: 'unknown' } };
  const { id: book_id, title: book_title } = seen;
  return { status: 'done', result: { outcome: 'single', book_id, book_title } };
}

const setPhotos = photoJobs('set-photo', READING_MS, read);
export const SET_PHOTO_ENDINGS = setPhotos.endings;

/** A photo of its box tells which of the catalogue's sets a family has put together by itself. */
export function setPhotoRoutes({ adult }: Callers, service: Service): void {
  const { db } = service;

  adult.upload<{ id: string }>('/family-sets/:id/photos', async ({ who, param, body }) => {
    mustBeAllowed(service, who, 'inventory');
    const set = getRow(db, who.familyId, 'family_sets', param('id'));
    if (!set || set.deleted) throw missing('set_not_found');
    const tooMany = (n: number) => new Refusal(413, 'set_photo_too_many', { n });
    const { sha, seen } = await lookAtPhotos(body, tooMany, MOST_PHOTOS);
    return { id: setPhotos.start(service, who, { setId: set.id }, sha, seen).id };
  });

  adult.get<SetPhotoJob>('/family-sets/photos/:id', ({ who, param }) => {
    const { id, answer } = setPhotos.get(service, who, param('id'));
    // Until the job has an answer, the client is told that it's still running and can ask again.
    return { id, ...(answer ?? { status: 'running' }) };
  });
}
