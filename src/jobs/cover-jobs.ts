import { ApiError, errorText, isDefinitiveMiss, isFinal, isQuotaRefusal } from '@/api/errors';
import { isResting, restAfter } from '@/api/resting';
import { fetchCoverJob, matchCover, startIdentifyCover } from '@/api/scanning';
import { INBOX_MOST } from '@/capsule';
import { scopeEpoch, scopeGuard, ScopeLeft } from '@/lib/scope';
import { within } from '@/lib/within';
import { bookIdNow } from '@/sync';

import { matchedDraft, settleInBackground } from './cover-outcomes';
import { type CoverJobOutcome, type CoverTask, outcomeOf } from './cover-task';
import { jobStore, storedRecords } from './job-store';
import { onSynced } from './on-synced';
import { onBooksRenamed } from './renamed-books';
import { addScanDraft } from './scan-drafts';
import { shrinkCoverShot } from './scan-pictures';

const EVERY_MS = 5000;
const LONGEST_MS = 10 * 60_000;

const numberOrNow = (value: unknown) => (typeof value === 'number' ? value : Date.now());

const store = jobStore<CoverTask>({
  key: 'cover_jobs',
  read: (stored) =>
    storedRecords(stored)
      .filter(({ jobId }) => typeof jobId === 'string')
      .map((task) => ({
        id: task.jobId,
        photoUri: null,
        forBookId: null,
        placeholderId: null,
        isbn: null,
        ...task,
        scanAt: numberOrNow(task.scanAt),
        at: numberOrNow(task.at),
      })) as unknown as CoverTask[],
  // Photos that only look a book up write nothing, so nothing is lost when they are forgotten.
  isLoss: ({ proposeOnly }) => !proposeOnly,
  most: INBOX_MOST,
  task: {
    id: 'cover-identify',
    say: (tasks, { capsule }) => ({
      title: capsule.coverJobTask(tasks.length),
      detail: capsule.coverJobDetail,
    }),
  },
  work: { everyMs: EVERY_MS, tick: lookAtAll },
});

function withIdsNow(task: CoverTask, idNow: (bookId: string) => string): CoverTask {
  const now = (id: string | null) => id && idNow(id);
  const { forBookId, placeholderId, notThis } = task;
  return {
    ...task,
    forBookId: now(forBookId),
    placeholderId: now(placeholderId),
    notThis: notThis && { ...notThis, bookId: idNow(notThis.bookId) },
  };
}

/**
 * Stores covers, under the books' present ids: a book that was scanned offline may have got
 * another id from the service while its photo was on the way.
 */
export const addCoverTask = (...added: Omit<CoverTask, 'at'>[]): Promise<void> =>
  store.change((tasks) => [
    ...added.map((task) => withIdsNow({ ...task, at: Date.now() }, bookIdNow)),
    ...tasks.filter((other) => added.every(({ id }) => id !== other.id)),
  ]);

/**
 * The ids of covers that a visit still compares with the catalogue after its page has closed. It
 * sends them by itself, so the background leaves them alone.
 */
const compared = new Set<string>();
// A change of account or family ends the visits. Covers that are kept, as when two families become
// one, are sent by the background from then on.
scopeEpoch.subscribe(() => compared.clear());

/**
 * Stores covers that a closed visit still compares. If the app ends before they are sent, its next
 * start sends them.
 */
export function keepCompared(tasks: Omit<CoverTask, 'at'>[]): Promise<void> {
  for (const { id } of tasks) compared.add(id);
  return addCoverTask(...tasks);
}

/** For a closed visit that couldn't reach the service: the cover is sent after the next sync. */
export function leaveToSync(task: Omit<CoverTask, 'at'>): Promise<void> {
  compared.delete(task.id);
  return addCoverTask(task);
}

export const dropCoverTask = (id: string): Promise<void> =>
  store.change((tasks) => tasks.filter((task) => task.id !== id));

export const listCoverTasks = async (): Promise<CoverTask[]> => [...(await store.list())];

export async function resumeCoverJobs(): Promise<void> {
  await store.resume();
  await store.tick(sendLeft);
}

onSynced(() => void resumeCoverJobs());

async function sendLeft(): Promise<void> {
  const sending = sendEach().then(() => true);
  // Sending may take long. Meanwhile the phone still asks for the results of earlier covers.
  while (!(await within(EVERY_MS, sending, false))) await lookAtAll();
}

async function sendEach(): Promise<void> {
  for (const task of await store.list()) {
    if (!task.jobId && !compared.has(task.id) && !isResting(task.id)) await send(task);
  }
}

async function send(task: CoverTask): Promise<void> {
  const guard = scopeGuard();
  const { photoUri, frame, forBookId, proposeOnly, isbn, notThis } = task;
  try {
    const image = await guard(shrinkCoverShot(photoUri ?? '', frame));
    const match = notThis ? null : await guard(matchCover(image, { isbn }));
    const draft = match && matchedDraft(task, match);
    if (draft) {
      await guard(addScanDraft(draft));
      await dropCoverTask(task.id);
      return;
    }
    const hints = match?.extracted;
    const asked = { hints, forBookId, proposeOnly, isbn, notThisId: notThis?.bookId };
    const job = await guard(startIdentifyCover(image ?? '', asked));
    await addCoverTask({ ...task, jobId: job.job_id });
  } catch (error) {
    restAfter(task.id, error);
    if (isResting(task.id)) return;
    // Without an answer from the service, the cover stays stored and is sent again after the next sync.
    const isRefused = isFinal(error) || isQuotaRefusal(error);
    if (error instanceof ScopeLeft || (error instanceof ApiError && !isRefused)) throw error;
    if (await guard(store.take(task))) {
      await settle(task, { kind: 'failed', error: errorText(error) });
    }
  }
}

const tooLate = ({ at }: CoverTask): CoverJobOutcome | null =>
  Date.now() - at > LONGEST_MS ? { kind: 'failed', error: '' } : null;

async function lookAtAll(): Promise<void> {
  for (const task of await store.list()) {
    if ((await store.list()).includes(task)) await look(task);
  }
}

async function look(task: CoverTask): Promise<void> {
  if (!task.jobId) return;
  const guard = scopeGuard();
  const outcome = await guard(
    fetchCoverJob(task.jobId).then(
      (job) => outcomeOf(job) ?? tooLate(task),
      (error): CoverJobOutcome | null =>
        isDefinitiveMiss(error) ? { kind: 'failed', error: errorText(error) } : null,
    ),
  );
  if (!outcome || !(await guard(store.take(task)))) return;
  if (!(await guard(isTaken(task, outcome)))) await settle(task, outcome);
}

/** Returns true when it has dealt with the outcome: then no other handler and no notice follows. */
type CoverJobHandler = (
  task: CoverTask,
  outcome: CoverJobOutcome,
  /** Whether the handler may also deal with a photo of an earlier visit. */
  options: { adoptOrphan: boolean },
) => boolean | Promise<boolean>;

let handlers: CoverJobHandler[] = [];
export const isCameraOpen = (): boolean => handlers.length > 0;

const settle = (task: CoverTask, outcome: CoverJobOutcome) =>
  settleInBackground(task, outcome, isCameraOpen());

/**
 * For an open scan screen: what the service finds out about a photo goes to the handler first, and
 * to the inbox only if the handler doesn't deal with it. The returned function removes the handler.
 */
export function registerCoverJobHandler(handler: CoverJobHandler): () => void {
  handlers = [...handlers, handler];
  return () => {
    const last = handlers.lastIndexOf(handler);
    handlers = handlers.filter((_, at) => at !== last);
  };
}

async function isTaken(task: CoverTask, outcome: CoverJobOutcome): Promise<boolean> {
  const newestFirst = [...handlers].reverse();
  for (const adoptOrphan of [false, true]) {
    for (const handler of newestFirst) {
      try {
        if (await handler(task, outcome, { adoptOrphan })) return true;
      } catch (error) {
        console.warn('[cover job]', error);
      }
    }
  }
  return false;
}

onBooksRenamed((idNow) =>
  store.change((tasks) =>
    tasks.map((task) => {
      const { forBookId, placeholderId, notThis } = task;
      const isMoved = [forBookId, placeholderId, notThis?.bookId].some(
        (id) => id && idNow(id) !== id,
      );
      return isMoved ? withIdsNow(task, idNow) : task;
    }),
  ),
);
