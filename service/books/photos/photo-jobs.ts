import { setTimeout as sleep } from 'node:timers/promises';

import { type Insight } from '../../catalogue/books';
import { mayAsk, refuseToAsk } from '../../core/ask-model';
import { type Member } from '../../core/callers';
import { fairTurns } from '../../core/fair-turns';
import { type Endings, isUnderWay, startLater } from '../../core/later';
import { leavePhotoLater } from '../../core/leave-photo';
import { isPassing } from '../../core/model';
import { dropPhoto } from '../../core/photos';
import { missing } from '../../core/refusal';
import { newId, type Service } from '../../core/service';
import { type Judgement } from '../evaluation/read-answer';
import { offersInvented } from '../offered';
import { type Print } from './printed';

/** The same photos, sent once more for the same purpose, are the same job. */
export const PHOTO_JOBS_SCHEMA = `
CREATE TABLE IF NOT EXISTS photo_jobs (
  id TEXT PRIMARY KEY,
  kind TEXT NOT NULL,
  family_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  about TEXT NOT NULL,
  sha TEXT NOT NULL,
  seen TEXT NOT NULL,
  answer TEXT,
  UNIQUE (family_id, kind, about, sha)
);
-- Photos that the service has yet to read. The phones may have deleted theirs, so these outlast a
-- restart of the service. No address leads to them.
CREATE TABLE IF NOT EXISTS unread_photos (job_id TEXT NOT NULL, bytes BLOB NOT NULL);
CREATE INDEX IF NOT EXISTS unread_photos_job ON unread_photos (job_id);
`;

type Row = {
  id: string;
  family_id: string;
  user_id: string;
  about: string;
  seen: string;
  answer: string | null;
};

export type Sight = {
  /** Nothing at all can be made out. */
  unclear: boolean;
  /** What is printed on the book or its box, as far as it was read. */
  print?: Print | null;
  /** Why nothing was read: the service can't, or the model was too busy. */
  unread?: 'nobody' | 'busy';
  /** The evaluation: `insight` of an invented book, `judged` of a real one by its pages. */
  insight?: Insight | null;
  judged?: Judgement | null;
  /** The ISBN of some edition with this title, perhaps not of the one on the photo. */
  edition?: string;
  /** Where the photo is kept. */
  photo?: string;
};

export type PhotoJob<About, Answer = unknown> = {
  id: string;
  familyId: string;
  userId: string;
  about: About;
  seen: Sight;
  /** Null while the photos are being read. */
  answer: Answer | null;
};

/** How long a photo waits to become the cover of a book. */
const WAITS_MS = 30 * 86_400_000;

export const WAITING_PHOTO_ENDINGS: Endings = {
  'waiting-photo'(service, jobId) {
    const { db } = service;
    const sql = `SELECT seen ->> 'photo' AS photo FROM photo_jobs WHERE id = ?`;
    const photo = db.get<{ photo: string }>(sql, jobId)?.photo ?? null;
    const isCover = `SELECT 1 FROM books WHERE cover_url = ?1 UNION ALL
      SELECT 1 FROM rows JOIN photos p ON p.family_id = rows.family_id
      WHERE p.path = ?1 AND tab = 'family_books' AND data ->> 'cover_url' = ?1`;
    if (db.get(isCover, photo)) return;
    dropPhoto(service, photo);
    db.run(`UPDATE photo_jobs SET seen = json_remove(seen, '$.photo') WHERE id = ?`, jobId);
  },
};

const inTurn = fairTurns();
/**
 * How many of the service's pauses lie before each new try to read a photo: hosted models are often
 * overloaded for a moment.
 */
const AGAIN = [5, 10, 20, 40];

type Ways<About, Answer> = {
  /** How long it takes to recognise an invented book. */
  ms: number;
  /** The longest that it may take to read the photos of a real book: the phones give up soon after. */
  longest: number;
  read: (service: Service, job: PhotoJob<About>, photos: Buffer[]) => Promise<Partial<Sight>>;
  end: (service: Service, job: PhotoJob<About>) => Answer;
};

/**
 * Jobs of one kind, in which the service takes its time to read photos. `read` tells what they
 * show, and `end` makes the phone's answer of it.
 */
export function photoJobs<About extends object, Answer extends { status: string }>(
  kind: string,
  { ms, longest, read, end }: Ways<About, Answer>,
) {
  type Job = PhotoJob<About, Answer | { status: 'failed' }>;
  const toJob = (service: Service, row: Row): Job => ({
    id: row.id,
    familyId: row.family_id,
    userId: row.user_id,
    about: JSON.parse(row.about),
    seen: JSON.parse(row.seen),
    // If the work is over and there is no answer, `end` has failed.
    answer: row.answer
      ? JSON.parse(row.answer)
      : isUnderWay(service, kind, row.id)
        ? null
        : { status: 'failed' },
  });
  const byId = ({ db }: Service, id: string) =>
    db.get<Row>('SELECT * FROM photo_jobs WHERE id = ? AND kind = ?', id, kind);

  const find = (service: Service, who: Member, about: About, sha: string): Job | null => {
    const same = 'family_id = ? AND kind = ? AND about = ? AND sha = ?';
    const values = [who.familyId, kind, JSON.stringify(about), sha];
    const row = service.db.get<Row>(`SELECT * FROM photo_jobs WHERE ${same}`, ...values);
    return row ? toJob(service, row) : null;
  };

  const endNow = (service: Service, id: string) => {
    const answer = end(service, toJob(service, byId(service, id)!));
    service.db.run('UPDATE photo_jobs SET answer = ? WHERE id = ?', JSON.stringify(answer), id);
  };

  /** Returns "busy" if the model is overloaded, so that the photos have to be tried again. */
  const tryToRead = async (service: Service, id: string, isLast: boolean) => {
    const { db, closing } = service;
    if (closing.aborted) return;
    const row = byId(service, id);
    if (row && isUnderWay(service, kind, id)) {
      const kept = 'SELECT bytes FROM unread_photos WHERE job_id = ? ORDER BY rowid';
      const photos = db.all<{ bytes: Uint8Array }>(kept, id).map(({ bytes }) => Buffer.from(bytes));
      const readBy = (reader: Service) => read(reader, toJob(service, row), photos);
      let told: Partial<Sight> | null;
      try {
        told = await readBy(service);
      } catch (error) {
        if (!isLast && isPassing(error as Error)) return 'busy';
        // A photographed list of volumes can be read without the model.
        told = await readBy({ ...service, model: null }).catch(() => null);
      }
      // The photos are kept, and the next start of the service goes on with them.
      if (closing.aborted) return;
      if (told && isUnderWay(service, kind, id)) {
        const { unread, ...seen } = JSON.parse(byId(service, id)!.seen) as Sight;
        const now = JSON.stringify({ ...seen, ...told });
        db.run('UPDATE photo_jobs SET seen = ? WHERE id = ?', now, id);
      }
      if (isUnderWay(service, kind, id)) startLater(service, kind, id, 0);
    }
    db.run('DELETE FROM unread_photos WHERE job_id = ?', id);
  };
  const readPhotos = async (service: Service, id: string, familyId: string) => {
    for (const pause of [...AGAIN, 0]) {
      // Other photos get their turn between two tries.
      const said = await inTurn(familyId, () => tryToRead(service, id, pause === 0));
      if (said !== 'busy') return;
      await sleep(pause * service.pause, null, { ref: false });
    }
  };

  return {
    find,
    /**
     * Starts a job that reads `photos`, or returns the one that there is: the same photos may come
     * twice at once. If the photos of a real book won't be read, the job ends at once.
     */
    start(
      service: Service,
      who: Member,
      about: About,
      sha: string,
      seen: Sight,
      photos: Buffer[] = [],
    ): Job {
      const { db } = service;
      const known = find(service, who, about, sha);
      if (known && known.answer?.status !== 'failed') {
        dropPhoto(service, seen.photo);
        return known;
      }
      const id = newId(service);
      const isRead = photos.length > 0;
      if (isRead && !mayAsk(service, who.familyId, 'photo')) {
        dropPhoto(service, seen.photo);
        throw refuseToAsk(service, { lane: kind === 'cover' ? kind : 'page' });
      }
      db.transaction(() => {
        if (known) {
          // The photo of the failed job may be the cover of a book by now, which was named by hand.
          leavePhotoLater(service, known.seen.photo);
          db.run('DELETE FROM photo_jobs WHERE id = ?', known.id);
          db.run('DELETE FROM unread_photos WHERE job_id = ?', known.id);
        }
        const unread = isRead ? 'busy' : seen.print || seen.unclear ? undefined : 'nobody';
        const first = JSON.stringify({ ...seen, unread } satisfies Sight);
        db.run(
          `INSERT INTO photo_jobs (id, kind, family_id, user_id, about, sha, seen)
           VALUES (?, ?, ?, ?, ?, ?, ?)`,
          ...[id, kind, who.familyId, who.userId, JSON.stringify(about), sha, first],
        );
        for (const photo of photos)
          db.run('INSERT INTO unread_photos (job_id, bytes) VALUES (?, ?)', id, photo);
        if (isRead) startLater(service, kind, id, longest);
        else if (seen.print || offersInvented(service)) startLater(service, kind, id, ms);
        else endNow(service, id);
        if (seen.photo) startLater(service, 'waiting-photo', id, WAITS_MS);
      });
      if (isRead) void readPhotos(service, id, who.familyId).catch(console.error);
      return toJob(service, byId(service, id)!);
    },
    /** Goes on with what was left unread when the service ended. */
    async goOn(service: Service): Promise<void> {
      const left = `SELECT DISTINCT j.id, j.family_id FROM unread_photos p
        JOIN photo_jobs j ON j.id = p.job_id WHERE j.kind = ?`;
      const jobs = service.db.all<Row>(left, kind);
      // Until the model has been tried, it isn't known whether it sees pictures.
      await service.model?.tried;
      for (const job of jobs) void readPhotos(service, job.id, job.family_id).catch(console.error);
    },
    get(service: Service, who: Member, id: string): Job {
      const row = byId(service, id);
      if (row?.family_id !== who.familyId) throw missing('job_not_found');
      return toJob(service, row);
    },
    /** The family's jobs of this kind, the newest first. */
    all: (service: Service, who: Member): Job[] =>
      service.db
        .all<Row>(
          'SELECT * FROM photo_jobs WHERE family_id = ? AND kind = ? ORDER BY rowid DESC',
          who.familyId,
          kind,
        )
        .map((row) => toJob(service, row)),
    endings: { [kind]: endNow } satisfies Endings,
  };
}
