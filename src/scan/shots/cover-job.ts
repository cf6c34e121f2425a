import { errorText, isCutOff, isQuotaRefusal } from '@/api/errors';
import { nameScannedBook, startIdentifyCover } from '@/api/scanning';
import { notify } from '@/capsule';
import { addCoverTask, dropCoverTask, isCameraOpen, leaveToSync } from '@/jobs/cover-jobs';
import { type CoverJobOutcome, outcomeOf } from '@/jobs/cover-task';
import { enqueueEnrich } from '@/jobs/enrich-queue';
import { ScopeLeft } from '@/lib/scope';
import { feelLightImpact } from '@/platform/haptics';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { cameTooLate } from '../barcode/late-names';
import { countAdded } from '../barcode/shelved';
import { tellFailure } from '../camera/tell';
import { patchShot, placeholderOf, shotById, taskOf } from '../visit/queue';
import { type CoverText, type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';
import { type CoverFinding, findingOf, type FoundBook } from './cover-finding';
import { settleShot } from './finish-book';
import { shelveFound, shelveNamed } from './shelve-found';

/** Notes that a shot's cover could not be sent. If the page has closed, a notice tells the user. */
export function failShot(visit: Visit, id: string, error: unknown, route: string): void {
  if (error instanceof ScopeLeft) return;
  const shot = shotById(visit, id);
  if (visit.closing && shot && isCutOff(error)) {
    // The connection may be back already, so a sync starts at once, after which the cover is sent.
    void leaveToSync(taskOf(visit, shot)).then(() => sync());
    return;
  }
  const quotaBlocked = isQuotaRefusal(error);
  const text = errorText(error);
  patchShot(visit, id, { status: 'failed', error: text, quotaBlocked, isCutOff: isCutOff(error) });
  if (!visit.closing) return;
  void dropCoverTask(id);
  const { scan, capsule } = currentStrings();
  // If the camera is open again, the notice would seem to be about the book that is in hand now.
  const silent = isCameraOpen();
  notify(quotaBlocked ? scan.quotaTitle : capsule.coverJobFailed, {
    tone: 'error',
    detail: text || capsule.coverJobFailedDetail,
    route,
    group: 'cover-failed',
    mergeLabel: capsule.coverJobFailedMany,
    unread: silent,
    silent,
  });
}

/** Lets the service read a cover for which the catalogue had no right book. */
export async function readCover(
  visit: Visit,
  id: string,
  extracted: CoverText | null,
): Promise<void> {
  const { guard } = visit;
  patchShot(visit, id, { status: 'deep', extracted, quotaBlocked: false });
  const shot = shotById(visit, id);
  if (!shot) return;
  const { base64, bookId } = shot;
  try {
    const forBookId = placeholderOf(shot);
    const job = await guard(startIdentifyCover(base64, { hints: extracted, forBookId }));
    const jobId = job.job_id;
    patchShot(visit, id, { status: visit.closing ? 'handed' : 'deep', jobId });
    await addCoverTask({ ...taskOf(visit, shot), jobId });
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
  if (await cameTooLate(visit, shot)) return true;
  const finding = await findingOf(visit, outcome);
  const isFound = finding.kind === 'found';
  if (isFound && needsNoAnswer(visit, finding) && (await shelve(visit, shot, finding))) return true;
  // The page has closed meanwhile: the inbox asks instead.
  if (visit.closing) return false;
  patchShot(visit, id, chipOf(finding));
  if (finding.kind !== 'failed') feelLightImpact();
  return true;
}

/** What the shot's card shows: a failure, or a find that waits for the user's tap. */
function chipOf(finding: CoverFinding): Partial<ScanShot> {
  switch (finding.kind) {
    case 'failed':
      return { status: 'failed', error: finding.error };
    case 'choose':
      return { status: 'confirm_match', ...finding.choice };
    case 'found': {
      const { book: deepBook, confidence: deepConfidence, proposal } = finding;
      return { status: 'confirm_deep', deepBook, deepConfidence, proposal };
    }
  }
}

/** A grown-up who stocks the shelf is not asked about a sure find. */
function needsNoAnswer(visit: Visit, { confidence }: FoundBook): boolean {
  const { mode, access } = visit.get();
  return confidence === 'high' && mode === 'inventory' && !access.isChild && !visit.identifies;
}

/** Puts a found book on the shelf. False when that has failed; a banner has told the user. */
async function shelve(
  visit: Visit,
  shot: ScanShot,
  { bookId, book, proposal }: FoundBook,
): Promise<boolean> {
  try {
    if (proposal) {
      const { title, author = null, publisher = null, pubInfo } = proposal;
      await visit.guard(nameScannedBook(bookId, { title, author, publisher, pubInfo }));
      await shelveNamed(visit, book.id, shot.place);
    } else {
      await shelveFound(visit, bookId, book.id, shot.place);
      if (!book.insight) enqueueEnrich(book.id, book.title);
    }
    const placeholder = placeholderOf(shot);
    await settleShot(visit, book, { shot, placeholder });
    countAdded(visit, book.title, placeholder);
    void sync();
    return true;
  } catch (error) {
    if (error instanceof ScopeLeft) throw error;
    tellFailure(visit, error);
    return false;
  }
}
