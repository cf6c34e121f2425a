import { startIdentifyCover } from '@/api/scanning';
import { addCoverTask, dropCoverTask } from '@/jobs/cover-jobs';
import { type CoverJobOutcome, type CoverTask, outcomeOf } from '@/jobs/cover-task';
import { feelSuccess, feelWarning } from '@/platform/haptics';
import { currentStrings } from '@/strings';

import { showBanner, tellFailure } from '../camera/tell';
import { failShot } from '../shots/cover-job';
import { closeScan } from '../visit/leave';
import { addShot, patchShot, shotById, taskOf } from '../visit/queue';
import { isOccupied, openSheet } from '../visit/sheets';
import { type CoverText, type ScanShot, type ShotStatus } from '../visit/shot';
import { type Visit } from '../visit/visit';

const HANDED_MS = 3500;
const FAILED_MS = 4000;

/** The page stays open for photos in these states: it shows their books, or may do so soon. */
const SHOWN: ShotStatus[] = ['matching', 'confirm_match', 'confirm_lookup'];

/**
 * Lets the service read a cover for which the catalogue had no right book. This only looks the book
 * up, and changes nothing.
 */
export async function readLookup(
  visit: Visit,
  id: string,
  extracted: CoverText | null,
  { isTold = false } = {},
): Promise<void> {
  const { guard } = visit;
  patchShot(visit, id, { status: 'deep', extracted, quotaBlocked: false });
  const shot = shotById(visit, id);
  if (!shot) return;
  const { base64, isbn, notThis } = shot;
  try {
    const asked = { hints: extracted, proposeOnly: true, isbn, notThisId: notThis?.bookId };
    const job = await guard(startIdentifyCover(base64, asked));
    const task = { ...taskOf(visit, shot), jobId: job.job_id };
    visit.put({ coverIsbn: null });
    patchShot(visit, id, { jobId: task.jobId });
    await addCoverTask(task);
    const outcome = outcomeOf(job);
    if (outcome && (await onLookupResult(visit, task, outcome))) await dropCoverTask(id);
    if (outcome || visit.closing) return;
    // The answer comes to the inbox, so the page closes, unless the user logs or shelves books.
    const looksUp = visit.get().mode === 'read' && (!notThis || notThis.mode === 'read');
    const isLast = visit.get().shots.every(({ status }) => !SHOWN.includes(status));
    if (looksUp && isLast) await closeScan(visit);
    else if (!isTold) showBanner(visit, currentStrings().lookup.aiHanded, HANDED_MS);
  } catch (error) {
    failShot(visit, id, error, '/scan?mode=read&shoot=cover');
    if (!visit.closing && !shotById(visit, id)?.quotaBlocked) tellFailure(visit, error);
  }
}

type LookupTask = Pick<CoverTask, 'id' | 'jobId' | 'photoUri' | 'isbn'> &
  Partial<Pick<CoverTask, 'notThis'>>;

/**
 * The shot that an answer is about. With `adoptOrphan` a photo of an earlier visit gets a new shot
 * here, if the page is in front.
 */
function shotOf(visit: Visit, task: LookupTask, adoptOrphan: boolean): ScanShot | null {
  const { id, jobId, photoUri: uri, isbn } = task;
  const shot = shotById(visit, id);
  if (shot || !adoptOrphan || !visit.focused) return shot;
  const notThis = task.notThis ?? undefined;
  const about = { kind: 'cover', lookup: true, status: 'deep', uri, isbn, jobId, notThis } as const;
  return addShot(visit, { id, ...about });
}

/** The service has read the cover of a lookup; false when this visit has nothing to do with it. */
export async function onLookupResult(
  visit: Visit,
  task: LookupTask,
  outcome: CoverJobOutcome,
  { adoptOrphan = false } = {},
): Promise<boolean> {
  const shot = visit.closing ? null : shotOf(visit, task, adoptOrphan);
  if (!shot) return false;
  const { id, jobId, photoUri } = task;
  const { lookup: t } = currentStrings();
  const isBusy = !visit.focused || isOccupied(visit);
  const found = outcome.kind === 'done' ? outcome.result.identified : null;
  if (!found?.title) {
    const error = (outcome.kind === 'failed' && outcome.error) || t.aiFail;
    patchShot(visit, id, { status: 'failed', error });
    if (isBusy) showBanner(visit, error, FAILED_MS);
    else {
      feelWarning();
      openSheet(visit, 'found', { taskId: id, jobId, photoUri, identified: null, bookId: null });
    }
    return true;
  }
  const identified = { ...found, isbn: found.isbn || task.isbn };
  const bookId = (outcome.kind === 'done' && outcome.result.book_id) || null;
  patchShot(visit, id, { status: 'confirm_lookup', identified, lookupBookId: bookId });
  if (isBusy) showBanner(visit, t.aiParked(found.title), HANDED_MS);
  else {
    feelSuccess();
    openSheet(visit, 'found', { taskId: id, jobId, photoUri, identified, bookId });
  }
  return true;
}
