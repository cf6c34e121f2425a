import { type PageEvidenceJob, type SetProposal } from '@/api/wire/scanning';

import { localTime, type Service } from '../../core/service';
import { type Book, getBook, insightIn, isNameless, updateBook } from '../catalogue';
import { startEvaluation } from '../evaluation/evaluation';
import { bookBehind, idsOf } from '../find-book';
import { keepJudgement } from './judge-pages';
import { keepAsCover } from './keep-cover';
import { type PhotoJob } from './photo-jobs';
import { notListed } from './set-entries';

export const PURPOSES = ['catalog', 'box'] as const;

/**
 * What was photographed. `purpose` is null for pages of a book, "catalog" for a list of a set's
 * volumes, and "box" for the box of a set.
 */
export type Asked = { bookId: string; purpose: (typeof PURPOSES)[number] | null };
type Job = PhotoJob<Asked>;

/** The book of the job. It may have become another one while its pages were read. */
export const bookOf = (service: Service, { familyId, about }: Job): Book =>
  getBook(service.db, bookBehind(service, familyId, about.bookId))!;

/** A book becomes a set only by several volumes. */
const fewestFor = ({ kind }: Book) => (kind === 'set' ? 1 : 2);

/** The volumes that are listed on the photos, and that the book has yet to get. */
export function proposalOf(service: Service, job: Job): SetProposal | null {
  const book = bookOf(service, job);
  const volumes = notListed(service, job.familyId, book, job.seen.print?.volumes ?? []);
  if (book.kind === 'volume' || volumes.length < fewestFor(book)) return null;
  return { action: book.kind === 'set' ? 'add' : 'split', volumes, count: volumes.length };
}

/** Uses what the photos have shown, and returns what the phone is told; null when they were of no use. */
export function findingOf(service: Service, job: Job): Partial<PageEvidenceJob> | null {
  const { familyId, about, seen } = job;
  const { print, photo, judged, insight } = seen;
  if (seen.unclear) return null;
  const book = bookOf(service, job);
  if (about.purpose) {
    if (!print || print.volumes.length < fewestFor(book)) return null;
    if (about.purpose === 'box') return { listing_only: true, box: true };
    return { listing_only: true, set_proposal: proposalOf(service, job) };
  }
  if (isNameless(book)) {
    if (!print?.title) return null;
    const { title, author, publisher, pages, price, pubdate, producer, translator } = print;
    if (photo) keepAsCover(service, { ...job, childId: null }, book, photo);
    return {
      naming: { title, author, publisher, pages, price, pubdate, producer, translator },
    };
  }
  if (judged) keepJudgement(service, familyId, book, judged);
  else if (insight !== undefined) evaluateAnew(service, book, insightIn(book) ?? insight);
  // Photos that have shown a title were read for the book's name, and somebody has named the book
  // meanwhile. They don't count as useless.
  else if (!print?.title) return null;
  return { my_reports: noteReevaluated(service, job) };
}

/** Evaluates an invented book again, which takes as long as the first time. */
function evaluateAnew(service: Service, { id }: Book, insight: ReturnType<typeof insightIn>): void {
  const waiting = insight && JSON.stringify({ ...insight, evidence_level: 'pages' });
  updateBook(service.db, id, { waiting, ai_status: 'none' });
  startEvaluation(service, id);
}

/**
 * Notes in the sender's own reports on this book that it was evaluated again. False when
 * there are none.
 */
function noteReevaluated(service: Service, job: Job): boolean {
  const { userId, familyId } = job;
  const changed = service.db.run(
    `UPDATE user_reports SET data = json_set(data, '$.reevaluated_at', ?)
     WHERE user_id = ? AND family_id = ? AND kind = 'report'
       AND book_id IN (SELECT value FROM json_each(?))`,
    localTime(service.now()),
    userId,
    familyId,
    JSON.stringify(idsOf(service, familyId, bookOf(service, job).id)),
  );
  return changed > 0;
}
