import { type SetPhotoJob } from '@/api/wire/scanning';

import { idOf } from '../catalogue/books';
import { type Callers } from '../core/callers';
import { type Endings, startLater } from '../core/later';
import { missing, Refusal } from '../core/refusal';
import { newId, type Service } from '../core/service';
import { mustBeAllowed } from '../family/rights';
import { getRow, liveRows, patchRow, valuesOf, writeRow } from '../sync/rows';
import { type Book, getBook, makeKnown } from './catalogue';
import { lookAtPhotos } from './page-evidence';

const READING_MS = 8000;
const MOST_PHOTOS = 4;

export const SET_PHOTOS_SCHEMA = `
CREATE TABLE IF NOT EXISTS set_photo_jobs (
  id TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  set_id TEXT NOT NULL,
  sha TEXT NOT NULL,
  entry TEXT,
  answer TEXT,
  UNIQUE (family_id, set_id, sha)
);
`;

type Job = {
  id: string;
  family_id: string;
  set_id: string;
  entry: string | null;
  answer: string | null;
};

/** The set of which every book in the family's own one is a volume. */
function setOfAll(service: Service, { family_id: familyId, set_id }: Job): Book | undefined {
  const filed = liveRows(service.db, familyId, 'family_books').filter(
    (row) => row.set_id === set_id,
  );
  const parents = new Set(filed.map((row) => getBook(service.db, String(row.book_id))?.parent_id));
  const [only] = parents;
  return parents.size === 1 && only ? getBook(service.db, only) : undefined;
}

/** The family's own set gives way to the catalogue's, with all that is filed in it. */
function adopt(service: Service, { family_id: familyId, set_id: from }: Job, set: Book): void {
  const { db } = service;
  const row = getRow(db, familyId, 'family_sets', from);
  if (!row || row.deleted) return;
  makeKnown(db, familyId, set.id);
  for (const { id, set_id } of liveRows(db, familyId, 'family_books')) {
    if (set_id === from) patchRow(service, familyId, 'family_books', id, { set_id: set.id });
  }
  const merged = { ...valuesOf(row), merged_into: set.id };
  writeRow(service, familyId, 'family_sets', from, merged, { deleted: true });
}

function read(service: Service, job: Job): Omit<SetPhotoJob, 'id'> {
  if (job.entry === 'unclear') return { status: 'failed', error: 'unclear' };
  const seen = job.entry ? getBook(service.db, idOf(job.entry)) : undefined;
  const set = seen?.kind === 'set' ? seen : setOfAll(service, job);
  if (set) {
    adopt(service, job, set);
    return { status: 'done', result: { outcome: 'adopted', name: set.title } };
  }
  if (!seen) return { status: 'done', result: { outcome: 'unknown' } };
  const { id: book_id, title: book_title } = seen;
  return { status: 'done', result: { outcome: 'single', book_id, book_title } };
}

function endReading(service: Service, jobId: string): void {
  const { db } = service;
  const answer = read(service, db.get<Job>('SELECT * FROM set_photo_jobs WHERE id = ?', jobId)!);
  db.run('UPDATE set_photo_jobs SET answer = ? WHERE id = ?', JSON.stringify(answer), jobId);
}

export const SET_PHOTO_ENDINGS: Endings = { 'set-photo': endReading };

/** A photo of its box tells which of the catalogue's sets a family has put together by itself. */
export function setPhotoRoutes({ adult }: Callers, service: Service): void {
  const { db } = service;

  adult.post<{ id: string }>('/family-sets/:id/photos', async ({ who, param, body }) => {
    mustBeAllowed(service, who, 'inventory');
    const set = getRow(db, who.familyId, 'family_sets', param('id'));
    if (!set || set.deleted) throw missing('set_not_found');
    const tooMany = (n: number) => new Refusal(413, 'set_photo_too_many', { n });
    const { sha, key, unclear } = await lookAtPhotos(body, tooMany, MOST_PHOTOS);
    const find = () =>
      db.get<Job>(
        'SELECT * FROM set_photo_jobs WHERE family_id = ? AND set_id = ? AND sha = ?',
        who.familyId,
        set.id,
        sha,
      );
    if (!find()) {
      const id = newId(service);
      db.run(
        'INSERT INTO set_photo_jobs (id, family_id, set_id, sha, entry) VALUES (?, ?, ?, ?, ?)',
        id,
        who.familyId,
        set.id,
        sha,
        unclear ? 'unclear' : key,
      );
      startLater(service, 'set-photo', id, READING_MS);
    }
    return { id: find()!.id };
  });

  adult.get<SetPhotoJob>('/family-sets/photos/:id', ({ who, param }) => {
    const job = db.get<Job>('SELECT * FROM set_photo_jobs WHERE id = ?', param('id'));
    if (job?.family_id !== who.familyId) throw missing('job_not_found');
    return { id: job.id, ...(job.answer ? JSON.parse(job.answer) : { status: 'running' }) };
  });
}
