/*
 * Turns photos of a book's pages or box into jobs, and their answers into names, volumes or a new
 * evaluation. A request has its photos recognised at once and stores only their hash and what was
 * found in `page_jobs`. `startLater` then leads to `endReading`, which works out the answer from
 * that row and the book as it is by then. The app fetches the answer by the job's id or in the
 * book's list. Proposed volumes become books only when an adult confirms them in the last route.
 */
import { createHash } from 'node:crypto';

import { type PageEvidenceJob, type SetProposal } from '@/api/wire/scanning';
import { type ConfirmedVolumes } from '@/api/wire/sets';

import { idOf, insightOf, isbnOf } from '../catalogue/books';
import { type Entry } from '../catalogue/entry';
import { type Callers, type Member } from '../core/callers';
import { type Fields } from '../core/fields';
import { type Endings, startLater } from '../core/later';
import { readImages } from '../core/photos';
import { missing, Refusal } from '../core/refusal';
import { localTime, newId, type Service } from '../core/service';
import { type Book, getBook, insertBook, makeKnown, updateBook } from './catalogue';
import { isNameless, startEvaluation } from './identify';
import { EVERY_ENTRY, recognise } from './recognise';
import { theBook } from './shelf';

const READING_MS = 15_000;
const MOST_PAGES = 10;

/** The same photos of a book, sent once more, are the same job. */
export const PAGE_JOBS_SCHEMA = `
CREATE TABLE IF NOT EXISTS page_jobs (
  id TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  book_id TEXT NOT NULL,
  purpose TEXT NOT NULL,
  sha TEXT NOT NULL,
  entry TEXT,
  unclear INTEGER NOT NULL,
  status TEXT NOT NULL DEFAULT 'running',
  answer TEXT NOT NULL DEFAULT '{}',
  UNIQUE (family_id, book_id, purpose, sha)
);
`;

/**
 * `purpose` is empty when none was given, `entry` is the key of the recognised entry, `unclear` is
 * 0 or 1, and `answer` is JSON that stays '{}' until the job ends.
 */
type Job = {
  id: string;
  family_id: string;
  user_id: string;
  book_id: string;
  purpose: string;
  entry: string | null;
  unclear: number;
  status: string;
  answer: string;
};

/**
 * The whole family sees a job, and `mine` tells who sent it. The answer's fields are spread beside
 * the status, so a running job simply adds none.
 */
const wireJob = ({ userId }: Member, job: Job): PageEvidenceJob => ({
  job_id: job.id,
  status: job.status,
  purpose: job.purpose || null,
  mine: job.user_id === userId,
  ...JSON.parse(job.answer),
});

/** Photos as a request brings them, each looked at; `sha` knows them again. */
export async function lookAtPhotos(body: Fields, tooMany: (most: number) => Refusal, most: number) {
  const images = readImages(body);
  if (images.length > most) throw tooMany(most);
  const hash = createHash('sha256');
  // The order counts: the same photos in another order have another hash, and so are another job.
  images.forEach((image) => hash.update(image));
  const seen = await Promise.all(images.map(recognise));
  // The first photo with an entry decides. One clear photo among several is enough for `unclear`
  // to be false.
  return {
    sha: hash.digest('hex'),
    key: seen.find(({ entry }) => entry)?.entry?.key ?? null,
    unclear: seen.every(({ unclear }) => unclear),
  };
}

/** What is printed inside the book, as far as anybody here knows it. */
export const entryOf = (book: Book, seen: string | null) =>
  EVERY_ENTRY.find((one) => idOf(one.key) === book.id) ??
  EVERY_ENTRY.find((one) => [book.isbn, book.printed_isbn].includes(isbnOf(one))) ??
  EVERY_ENTRY.find(({ key }) => key === seen);

/** The titles that the box of a set lists. */
function volumesIn({ key, kind, set }: Entry): string[] {
  const setKey = kind === 'set' ? key : set?.[0];
  // Without the check of `setKey`, a book outside any set would match every other entry that has
  // none, since undefined equals undefined.
  return EVERY_ENTRY.filter((one) => setKey && one.set?.[0] === setKey).map(({ title }) => title);
}

/** What the photos say; null when they say nothing. */
function read(service: Service, job: Job): Partial<PageEvidenceJob> | null {
  const book = getBook(service.db, job.book_id)!;
  const entry = entryOf(book, job.entry);
  // Null ends the job as failed, and the book stays as it was.
  if (job.unclear || !entry) return null;
  if (job.purpose) {
    const volumes = volumesIn(entry);
    if (volumes.length === 0) return null;
    if (job.purpose === 'box') return { listing_only: true, box: true };
    if (book.kind !== 'single') return { listing_only: true };
    // This only proposes. The book stays single until its titles come back through
    // `/volumes/confirm`.
    const set_proposal: SetProposal = { action: 'split', volumes, count: volumes.length };
    return { listing_only: true, set_proposal };
  }
  // A book without a name gets a proposal for one, which isn't written to the book here. An
  // evaluation has to wait for the name.
  if (isNameless(book)) {
    const { title, author, publisher, pages, price, published: pubdate } = entry;
    const { translator = null } = entry;
    const naming = { title, author, publisher, pages, price, pubdate, translator, producer: null };
    return { naming };
  }
  // The book's own insight goes before the entry's, and only its evidence level is replaced.
  const insight = book.insight ? JSON.parse(book.insight) : insightOf(entry);
  const waiting = insight && JSON.stringify({ ...insight, evidence_level: 'pages' });
  // `startEvaluation` gets nothing but the id, so the waiting insight has to be in the row before.
  updateBook(service.db, book.id, { waiting, ai_status: 'none' });
  startEvaluation(service, book.id);
  // Even `my_reports: false` is an answer, so the job ends as done.
  return { my_reports: noteReevaluated(service, job) };
}

/** Whoever had doubts about the evaluation sees that it was made anew. */
function noteReevaluated({ db, now }: Service, { user_id, book_id }: Job): boolean {
  // Only reports by the member who sent the photos are marked, not those of the rest of the
  // family.
  const changed = db.run(
    `UPDATE user_reports SET data = json_set(data, '$.reevaluated_at', ?)
     WHERE user_id = ? AND book_id = ? AND kind = 'report'`,
    localTime(now()),
    user_id,
    book_id,
  );
  return changed > 0;
}

function endReading(service: Service, jobId: string): void {
  const { db } = service;
  const answer = read(service, db.get<Job>('SELECT * FROM page_jobs WHERE id = ?', jobId)!);
  db.run(
    'UPDATE page_jobs SET status = ?, answer = ? WHERE id = ?',
    answer ? 'done' : 'failed',
    JSON.stringify(answer ?? {}),
    jobId,
  );
}

type PageEvidenceList = { items: PageEvidenceJob[]; eligible: boolean };

/**
 * The key has to be the name that is passed to `startLater`, or the job would never find its
 * ending.
 */
export const PAGE_ENDINGS: Endings = { pages: endReading };

/** Photographed pages: a book is known, or evaluated anew, by what stands in it. */
export function pageEvidenceRoutes({ member, adult }: Callers, service: Service): void {
  const { db } = service;

  member.post<PageEvidenceJob>('/books/:id/page-evidence', async ({ who, param, body }) => {
    const book = theBook(service, who, param('id'));
    const purpose = body.text('purpose', 20);
    const tooMany = (max: number) => new Refusal(413, 'too_many_photos', { max });
    const { sha, key, unclear } = await lookAtPhotos(body, tooMany, MOST_PAGES);
    const find = () =>
      db.get<Job>(
        'SELECT * FROM page_jobs WHERE family_id = ? AND book_id = ? AND purpose = ? AND sha = ?',
        who.familyId,
        book.id,
        purpose,
        sha,
      );
    // A job is found whatever its status, so the same photos aren't read twice. No await lies
    // between this look and the insert; otherwise two equal requests could both insert, and the
    // second would break the UNIQUE rule.
    if (!find()) {
      const id = newId(service);
      db.run(
        `INSERT INTO page_jobs (id, family_id, user_id, book_id, purpose, sha, entry, unclear)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
        id,
        who.familyId,
        who.userId,
        book.id,
        purpose,
        sha,
        key,
        Number(unclear),
      );
      startLater(service, 'pages', id, READING_MS);
    }
    // The row is read again because the database fills in its status and answer.
    return wireJob(who, find()!);
  });

  member.get<PageEvidenceJob>('/books/page-evidence/:id', ({ who, param }) => {
    const job = db.get<Job>('SELECT * FROM page_jobs WHERE id = ?', param('id'));
    // A job that doesn't exist gives undefined here, so it is refused just like another family's.
    if (job?.family_id !== who.familyId) throw missing('job_not_found');
    return wireJob(who, job);
  });

  member.get<PageEvidenceList>('/books/:id/page-evidence', ({ who, param }) => {
    const book = theBook(service, who, param('id'));
    const jobs = db.all<Job>(
      'SELECT * FROM page_jobs WHERE family_id = ? AND book_id = ? ORDER BY rowid DESC',
      who.familyId,
      book.id,
    );
    const evidence = book.insight ? JSON.parse(book.insight).evidence_level : null;
    // No insight at all counts as null and is eligible. After an evaluation by pages the level is
    // 'pages', and the book no longer is.
    const eligible = !isNameless(book) && ['thin', 'none', null].includes(evidence);
    return { items: jobs.map((job) => wireJob(who, job)), eligible };
  });

  /** A family's own book turns out to be a set, or a set gets the volumes that it lacks. */
  adult.post<ConfirmedVolumes>('/books/:id/volumes/confirm', ({ who, param, body }) => {
    const set = theBook(service, who, param('id'));
    const titles = body.records('volumes').map((volume) => volume.required('title', 300));
    const isSet = set.kind === 'set';
    // A single book needs two titles to become a set, while a set may get just one more.
    if (titles.length < (isSet ? 1 : 2)) throw new Refusal(400, 'invalid_field');
    if (set.kind === 'volume') throw new Refusal(409, 'already_split');
    // A book of the catalogue has no family, so it is refused as well.
    if (set.family_id !== who.familyId) throw new Refusal(403, 'not_allowed');
    return db.transaction(() => {
      const there = db.all<Book>('SELECT * FROM books WHERE parent_id = ?', set.id);
      const known = new Set(there.map(({ title }) => title));
      if (!isSet) updateBook(db, set.id, { kind: 'set' });
      // Titles that the set already has are skipped, so confirming the same list again adds
      // nothing.
      const fresh = titles.filter((title) => !known.has(title));
      const { author, publisher, family_id } = set;
      // Numbers go on after the volumes that are there: with three of them, two fresh titles
      // become 4 and 5. The set's `family_id` is passed on, which keeps the volumes the family's
      // own.
      const volumes = fresh.map((title, at) =>
        insertBook(service, {
          title,
          author,
          publisher,
          family_id,
          kind: 'volume',
          parent_id: set.id,
          volume_no: there.length + at + 1,
        }),
      );
      for (const { id } of volumes) makeKnown(db, who.familyId, id);
      // The filter also does the work: it starts an evaluation for each new volume, and counts
      // those that were accepted.
      const queued = volumes.filter(({ id }) => startEvaluation(service, id)).length;
      return isSet ? { added: fresh.length, queued } : { split: fresh.length, queued };
    });
  });
}
