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
  // Looking a book up would have written nothing.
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

/** A book scanned offline gets its id from the service while its photo is on the way. */
export const addCoverTask = (...added: Omit<CoverTask, 'at'>[]): Promise<void> =>
  store.change((tasks) => [
    ...added.map((task) => withIdsNow({ ...task, at: Date.now() }, bookIdNow)),
    ...tasks.filter((other) => added.every(({ id }) => id !== other.id)),
  ]);

/** Covers that a visit goes on comparing without its page, and sends by itself. */
const compared = new Set<string>();
// Where the family's work goes on after that, the visits have ended all the same.
scopeEpoch.subscribe(() => compared.clear());

/** If the app ends before that, the next start does it. */
export function keepCompared(tasks: Omit<CoverTask, 'at'>[]): Promise<void> {
  for (const { id } of tasks) compared.add(id);
  return addCoverTask(...tasks);
}

/** The visit has got no answer: the cover is sent as after a restart. */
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
  // What the camera has sent meanwhile doesn't wait for them.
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
    const image = await guard(shrinkCoverShot(photoUri ?? '', null, frame));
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
    // What has no answer yet is sent again after the next sync.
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

/** True when the outcome is taken; nobody else hears of it then. */
export type CoverJobHandler = (
  task: CoverTask,
  outcome: CoverJobOutcome,
  /** Photos of an earlier visit may be taken too. */
  options: { adoptOrphan: boolean },
) => boolean | Promise<boolean>;

let handlers: CoverJobHandler[] = [];
export const isCameraOpen = (): boolean => handlers.length > 0;

const settle = (task: CoverTask, outcome: CoverJobOutcome) =>
  settleInBackground(task, outcome, isCameraOpen());

/** An open scan screen hears of its photos first. */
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
