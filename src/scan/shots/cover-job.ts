import { coverJobErrorText, errorText, isQuotaRefusal } from '@/api/errors';
import { type CoverJob, nameScannedBook, startIdentifyCover } from '@/api/scanning';
import { notify } from '@/capsule';
import { addCoverTask, dropCoverTask } from '@/jobs/cover-jobs';
import { type CoverJobOutcome } from '@/jobs/cover-task';
import { enqueueEnrich } from '@/jobs/enrich-queue';
import { ScopeLeft } from '@/lib/scope';
import { feelLightImpact } from '@/platform/haptics';
import { type Book, getBook } from '@/store/books';
import { saveSharedBook } from '@/store/catalogue';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { tellFailure } from '../camera/tell';
import { type Visit } from '../visit/visit';
import { countAdded, settleShot } from './finish-book';
import { intentOf, patchShot, placeholderOf, shotById } from './queue';
import { shelveFound } from './shelve-found';
import { type CoverText, type ScanShot } from './shot';

/** A job may have ended with its beginning. */
export function outcomeOf(job: CoverJob): CoverJobOutcome | null {
  if (job.status === 'done' && job.result) return { kind: 'done', result: job.result };
  return job.status === 'failed' ? { kind: 'failed', error: coverJobErrorText(job) } : null;
}

/** The cover could not be sent off. Without the page a notice tells it. */
export function failShot(visit: Visit, id: string, error: unknown, route: string): void {
  if (error instanceof ScopeLeft) return;
  const quotaBlocked = isQuotaRefusal(error);
  const text = errorText(error);
  patchShot(visit, id, { status: 'failed', error: text, quotaBlocked });
  if (!visit.closing) return;
  const { scan, capsule } = currentStrings();
  notify(quotaBlocked ? scan.quotaTitle : capsule.coverJobFailed, {
    tone: 'error',
    detail: text || capsule.coverJobFailedDetail,
    route,
    group: 'cover-failed',
    mergeLabel: capsule.coverJobFailedMany,
  });
}

/** The catalogue does not show the cover: the service reads it. */
export async function readCover(
  visit: Visit,
  id: string,
  extracted: CoverText | null,
): Promise<void> {
  const { guard } = visit;
  patchShot(visit, id, { status: 'deep', extracted, quotaBlocked: false });
  const shot = shotById(visit, id);
  if (!shot) return;
  const { base64, bookId, isbn } = shot;
  try {
    const forBookId = placeholderOf(shot);
    const job = await guard(startIdentifyCover(base64, { hints: extracted, forBookId }));
    const jobId = job.job_id;
    patchShot(visit, id, { status: visit.closing ? 'handed' : 'deep', jobId });
    await addCoverTask({
      id,
      jobId,
      photoUri: shot.uri,
      forBookId,
      placeholderId: forBookId,
      isbn,
      scanAt: shot.shotAt,
      ...intentOf(visit, shot, forBookId),
    });
    const outcome = outcomeOf(job);
    if (outcome && (await onCoverResult(visit, id, outcome))) await dropCoverTask(id);
  } catch (error) {
    failShot(visit, id, error, bookId ? `/book/${bookId}` : '/scan');
  }
}

/** The service has read a cover; false when this visit has nothing to do with it any more. */
export async function onCoverResult(
  visit: Visit,
  id: string,
  outcome: CoverJobOutcome,
): Promise<boolean> {
  const shot = shotById(visit, id);
  if (!shot || visit.closing) return false;
  const { scan: t } = currentStrings();
  const fail = (error: string) => {
    patchShot(visit, id, { status: 'failed', error });
    return true;
  };
  if (outcome.kind === 'failed') return fail(outcome.error || t.notRecognised);

  const { result } = outcome;
  const { book_id: bookId, title = null, confidence = null, proposal = null } = result;
  if (!bookId) return fail(t.badResult);
  const candidates = result.library_candidates ?? [];
  if (candidates.length > 0) {
    const extracted = title ? { title, author: result.book?.author ?? null } : null;
    const createTitle = title ?? result.book?.title ?? null;
    patchShot(visit, id, { status: 'confirm_match', extracted, candidates, createTitle });
    feelLightImpact();
    return true;
  }
  const record = result.book;
  const localId = proposal ? bookId : record ? await visit.guard(saveSharedBook(record)) : null;
  const found = localId ? await visit.guard(getBook(localId)) : null;
  if (!found) return fail(t.badResult);
  const { title: name, author = null, publisher = null } = proposal ?? found;
  const deepBook = { ...found, title: name, author, publisher };

  const { mode, access } = visit.get();
  const isSure =
    confidence === 'high' && mode === 'inventory' && !access.isChild && !visit.identifies;
  try {
    if (isSure) {
      await shelveAtOnce(visit, shot, bookId, deepBook, proposal);
      return true;
    }
  } catch (error) {
    if (error instanceof ScopeLeft) throw error;
    tellFailure(visit, error);
  }
  patchShot(visit, id, { status: 'confirm_deep', deepBook, deepConfidence: confidence, proposal });
  feelLightImpact();
  return true;
}

/** Stocking the shelf, nobody is asked about a sure find. */
async function shelveAtOnce(
  visit: Visit,
  shot: ScanShot,
  bookId: string,
  book: Book,
  proposal: ScanShot['proposal'],
): Promise<void> {
  if (proposal) {
    const { title, author = null, publisher = null, pubInfo } = proposal;
    await visit.guard(nameScannedBook(bookId, { title, author, publisher, pubInfo }));
  } else {
    await shelveFound(visit, bookId, book.id, shot.place);
    if (!book.insight) enqueueEnrich(book.id, book.title);
  }
  await settleShot(visit, book, { shot, placeholder: placeholderOf(shot) });
  countAdded(visit, book);
  void sync();
}
