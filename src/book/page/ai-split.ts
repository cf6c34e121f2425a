import { splitBook, type VolumeName } from '@/api/catalogue-sets';
import { ApiError, errorText } from '@/api/errors';
import { notify } from '@/capsule';
import { type BusyTask, showBusyTask } from '@/jobs/busy-task';
import { byBook } from '@/jobs/by-book';
import { scopeGuard, ScopeLeft } from '@/lib/scope';
import { isAppActive, onAppActive } from '@/platform/app-state';
import { currentStrings } from '@/strings';
import { bookIdNow } from '@/sync';

const MOST_TRIES = 3;

export interface SplitProposal {
  volumes: VolumeName[];
  /** How many volumes the set has. This may be known when their titles aren't. */
  count: number | null;
}

export interface SplitState {
  busy: boolean;
  proposal: SplitProposal | null;
}

type Opener = (proposal: SplitProposal) => void;

const IDLE: SplitState = { busy: false, proposal: null };
const splits = byBook<SplitState>();
const openers = new Map<string, Opener>();

const TASK: BusyTask<SplitState> = {
  id: 'set-split',
  say: (_, t) => ({ title: t.volumeSheet.aiTask, detail: '' }),
};
splits.follow(
  () => void showBusyTask(TASK, () => [...splits.all().values()].filter(({ busy }) => busy)),
);

/** Calls the listener at once, and after every change. */
export const subscribeAiSplit = (bookId: string, listener: (state: SplitState) => void) =>
  splits.follow((all) => listener(all.get(bookId) ?? IDLE));

/** While the book's page is in front, it opens what the search finds, without a notice. */
export function registerAiSplitOpener(bookId: string, opener: Opener): () => void {
  openers.set(bookId, opener);
  return () => {
    if (openers.get(bookId) === opener) openers.delete(bookId);
  };
}

export function dismissAiSplitProposal(bookId: string): void {
  if (!splits.get(bookId)?.busy) splits.drop(bookId);
}

/** Asks the service which volumes a set has, unless it is being asked for this book already. */
export function startAiSplit(bookId: string, title: string): void {
  if (splits.get(bookId)?.busy) return;
  const run: SplitState = { busy: true, proposal: null };
  splits.put(bookId, run);
  void split(bookId, title).then((proposal) => {
    const id = bookIdNow(bookId);
    // After a change of the family, this entry may be of the next family's own search.
    if (splits.get(id) !== run) return;
    if (proposal) splits.put(id, { busy: false, proposal });
    else splits.drop(id);
  });
}

const inFront = () =>
  new Promise<void>((resolve) => {
    if (isAppActive()) return resolve();
    const stop = onAppActive((active) => {
      if (!active) return;
      stop();
      resolve();
    });
  });

/** The answer may have been lost on its way, as when the app went to the background. */
const wasLost = (error: unknown) =>
  error instanceof ApiError && error.status === 0 && error.reason !== 'offline';

async function ask(bookId: string, guard: ReturnType<typeof scopeGuard>) {
  for (let attempt = 1; ; attempt++) {
    try {
      return await guard(splitBook(bookId));
    } catch (error) {
      if (attempt === MOST_TRIES || !wasLost(error)) throw error;
      await guard(inFront());
    }
  }
}

/**
 * Runs the search and tells the user how it ended. Returns the volumes that the user still has to
 * look over, or null. A sync may change the book's id meanwhile, so it is looked up again
 * afterwards.
 */
async function split(bookId: string, title: string): Promise<SplitProposal | null> {
  const guard = scopeGuard();
  const { volumeSheet: t, pageEvidence } = currentStrings();
  const route = () => `/book/${bookIdNow(bookId)}`;
  try {
    const { volumes, volume_count } = await ask(bookId, guard);
    const proposal = { volumes, count: volume_count ?? null };
    const isFound = volumes.length > 0;
    const opener = openers.get(bookIdNow(bookId));
    if (opener) opener(proposal);
    else if (isFound) {
      const detail = pageEvidence.catalogFoundDetail(title);
      notify(t.aiFound, { detail, route: `${route()}?listing=1`, unread: true });
    } else {
      const detail = t.aiNoNamesDetail(title, proposal.count ?? 0);
      notify(t.aiNoNames, { detail, route: route(), unread: true });
    }
    return isFound ? proposal : null;
  } catch (error) {
    if (error instanceof ScopeLeft) return null;
    const isRefused = error instanceof ApiError && error.status === 422;
    const detail = t.aiFailDetail(title, errorText(error));
    const tone = isRefused ? 'info' : 'error';
    notify(t.aiFail, { detail, tone, route: route(), unread: true });
    return null;
  }
}
