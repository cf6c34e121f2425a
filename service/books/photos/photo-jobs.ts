import { type Member } from '../../core/callers';
import { type Endings, startLater } from '../../core/later';
import { dropPhoto } from '../../core/photos';
import { missing } from '../../core/refusal';
import { newId, type Service } from '../../core/service';

/** The same photos, sent once more for the same end, are the same job. */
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
`;

type Row = {
  id: string;
  family_id: string;
  user_id: string;
  about: string;
  seen: string;
  answer: string | null;
};

/** What could be made out at first sight. */
export type FirstSight = {
  /** Of the catalogue's entry that the photos show. */
  key: string | null;
  unclear: boolean;
  /** Where the photo is kept. */
  photo?: string;
};

export type PhotoJob<About, Answer = unknown> = {
  id: string;
  familyId: string;
  userId: string;
  about: About;
  seen: FirstSight;
  /** None while the photos are being read. */
  answer: Answer | null;
};

/** How long a photo waits to become the cover of a book. */
const WAITS_MS = 30 * 86_400_000;

export const WAITING_PHOTO_ENDINGS: Endings = {
  'waiting-photo'(service, jobId) {
    const { db } = service;
    const sql = `SELECT seen ->> 'photo' AS photo FROM photo_jobs WHERE id = ?`;
    const photo = db.get<{ photo: string }>(sql, jobId)?.photo ?? null;
    if (db.get('SELECT 1 FROM books WHERE cover_url = ?', photo)) return;
    dropPhoto(service, photo);
    db.run(`UPDATE photo_jobs SET seen = json_remove(seen, '$.photo') WHERE id = ?`, jobId);
  },
};

/** Photos that the service takes its time to read: of one kind, and what they tell in the end. */
export function photoJobs<About extends object, Answer extends object>(
  kind: string,
  ms: number,
  read: (service: Service, job: PhotoJob<About>) => Answer,
) {
  type Job = PhotoJob<About, Answer>;
  const toJob = (row: Row): Job => ({
    id: row.id,
    familyId: row.family_id,
    userId: row.user_id,
    about: JSON.parse(row.about),
    seen: JSON.parse(row.seen),
    answer: row.answer ? JSON.parse(row.answer) : null,
  });
  const byId = ({ db }: Service, id: string) =>
    db.get<Row>('SELECT * FROM photo_jobs WHERE id = ? AND kind = ?', id, kind);

  const find = ({ db }: Service, who: Member, about: About, sha: string): Job | null => {
    const same = 'family_id = ? AND kind = ? AND about = ? AND sha = ?';
    const values = [who.familyId, kind, JSON.stringify(about), sha];
    const row = db.get<Row>(`SELECT * FROM photo_jobs WHERE ${same}`, ...values);
    return row ? toJob(row) : null;
  };

  return {
    find,
    /** The job that there is, since photos may come twice at once, or a new one. */
    start(service: Service, who: Member, about: About, sha: string, seen: FirstSight): Job {
      const known = find(service, who, about, sha);
      if (known) {
        dropPhoto(service, seen.photo);
        return known;
      }
      const id = newId(service);
      service.db.run(
        `INSERT INTO photo_jobs (id, kind, family_id, user_id, about, sha, seen)
         VALUES (?, ?, ?, ?, ?, ?, ?)`,
        id,
        kind,
        who.familyId,
        who.userId,
        JSON.stringify(about),
        sha,
        JSON.stringify(seen),
      );
      startLater(service, kind, id, ms);
      if (seen.photo) startLater(service, 'waiting-photo', id, WAITS_MS);
      return toJob(byId(service, id)!);
    },
    get(service: Service, who: Member, id: string): Job {
      const row = byId(service, id);
      if (row?.family_id !== who.familyId) throw missing('job_not_found');
      return toJob(row);
    },
    /** The family's, the newest first. */
    all: ({ db }: Service, who: Member): Job[] =>
      db
        .all<Row>(
          'SELECT * FROM photo_jobs WHERE family_id = ? AND kind = ? ORDER BY rowid DESC',
          who.familyId,
          kind,
        )
        .map(toJob),
    endings: {
      [kind]: (service, id) => {
        const answer = read(service, toJob(byId(service, id)!));
        service.db.run('UPDATE photo_jobs SET answer = ? WHERE id = ?', JSON.stringify(answer), id);
      },
    } satisfies Endings,
  };
}
