import { requestEnrich } from '@/api/books';
import { errorText, isFinal } from '@/api/errors';
import { currentScopeEpoch, onLocalScopeWiped } from '@/lib/scope';
import { follow, signal } from '@/lib/signal';
import { getBook } from '@/store/books';
import { bookIdNow, syncFresh } from '@/sync';
import { serviceOffers } from '@/sync/service-offers';

import { watchRequestedAnalysis } from './analysis-watch';
import { watchIdentify } from './identify-watch';
import { SCAN_SYNC_WAIT_MS } from './scanned-isbn';

interface EnrichJob {
  id: number;
  /** The book's title. */
  label: string;
  bookId: string;
  /** The user has tapped to get the evaluation, and is told if there is none. */
  isWanted?: boolean;
}

interface EnrichFailure extends EnrichJob {
  message: string;
}

export interface EnrichQueueState {
  /** The current one first. */
  pending: readonly EnrichJob[];
  current: EnrichJob | null;
  failures: readonly EnrichFailure[];
  /** Counted since the app has started, or the family's data was last wiped. */
  completed: number;
}

const EMPTY: EnrichQueueState = { pending: [], current: null, failures: [], completed: 0 };

const queue = signal(EMPTY);
const put = (change: Partial<EnrichQueueState>) => queue.set({ ...queue.get(), ...change });

let lastId = 0;
let isRunning = false;

onLocalScopeWiped(() => queue.set(EMPTY));

/** Asks the service to evaluate a book, once those asked for before are done. */
export function enqueueEnrich(bookId: string, label: string, isWanted = false): void {
  if (!isWanted && !serviceOffers().evaluates) return;
  const { pending } = queue.get();
  if (pending.some((job) => job.bookId === bookId)) return;
  put({ pending: [...pending, { id: ++lastId, label, bookId, isWanted }] });
  if (!isRunning) void drain();
}

async function drain(): Promise<void> {
  isRunning = true;
  for (let job = queue.get().pending[0]; job; job = queue.get().pending[0]) {
    const epoch = currentScopeEpoch();
    const live = () => epoch === currentScopeEpoch();
    put({ current: job });
    try {
      await enrich(job, live);
    } catch (error) {
      const failure = { ...job, message: errorText(error) };
      if (live()) put({ failures: [...queue.get().failures, failure] });
    }
    const left = queue.get().pending.filter((other) => other !== job);
    put({ current: null, pending: left });
  }
  isRunning = false;
}

async function enrich(job: EnrichJob, live: () => boolean): Promise<void> {
  const { label, isWanted } = job;
  const { queued } = await requestEnrich(job.bookId).catch((error) => {
    // Often only the answer was lost, and asking twice does no harm.
    if (isFinal(error) || !live()) throw error;
    return requestEnrich(job.bookId);
  });
  if (!live()) return;
  await syncFresh(SCAN_SYNC_WAIT_MS);
  if (!live()) return;
  put({ completed: queue.get().completed + 1 });
  if (!queued) return;
  const bookId = bookIdNow(job.bookId);
  const book = await getBook(bookId).catch(() => null);
  if (!live()) return;
  if (book?.ai_status === 'pending') {
    void watchIdentify(bookId, { kind: 'insight', title: label, isWanted });
  } else await watchRequestedAnalysis(bookId, label, { isWanted });
}

/** Calls the listener at once, and after every change. */
export const subscribeJobs = (listener: (state: EnrichQueueState) => void) =>
  follow(queue, listener);

export const clearFailures = (): void => put({ failures: [] });
