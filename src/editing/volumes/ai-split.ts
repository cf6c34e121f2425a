/*
 * Has the service look for the volumes of a set and delivers what it finds. `startAiSplit` marks
 * the book as running and drops its old proposal; `split` then asks, keeps the finding, and gives
 * it to the opener registered for the book or else posts a notice. The state lives in this module
 * by book id, so a search outlasts the page that began it, and subscribers hear of changes through
 * `changed`.
 */
import { splitBook, type VolumeName } from '@/api/catalogue-sets';
import { ApiError, errorText } from '@/api/errors';
import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';
import { showBusyTask } from '@/jobs/busy-task';
import { onLocalScopeWiped, scopeGuard, ScopeLeft } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { isAppActive, onAppActive } from '@/platform/app-state';

/**
 * Counts the first request too, so a lost answer is asked for again twice at most.
 */
const MOST_TRIES = 3;

export interface SplitProposal {
  volumes: VolumeName[];
  /** How many there are, also where their titles are not known. */
  count: number | null;
}

type Opener = (proposal: SplitProposal) => void;

const running = new Set<string>();
const proposals = new Map<string, SplitProposal>();
const openers = new Map<string, Opener>();
const changed = listenerSet();

const showRunning = () =>
  showBusyTask(
    { id: 'set-split', say: (_, t) => ({ title: t.volumeSheet.aiTask, detail: '' }) },
    () => [...running],
  );

export const aiSplitProposal = (bookId: string): SplitProposal | null =>
  proposals.get(bookId) ?? null;

export interface SplitState {
  busy: boolean;
  proposal: SplitProposal | null;
}

/** Calls the listener at once, and after every change. */
export function subscribeAiSplit(bookId: string, listener: (state: SplitState) => void) {
  const tell = () => listener({ busy: running.has(bookId), proposal: aiSplitProposal(bookId) });
  tell();
  return changed.add(tell);
}

/** While the book's page is in front, it takes what is found. */
export function registerAiSplitOpener(bookId: string, opener: Opener): () => void {
  openers.set(bookId, opener);
  return () => {
    // A newer page may have registered before the old one is cleaned up. The comparison keeps the
    // old one from removing the newer opener.
    if (openers.get(bookId) === opener) openers.delete(bookId);
  };
}

export function dismissAiSplitProposal(bookId: string): void {
  if (proposals.delete(bookId)) changed.call();
}

// Searches under way are not stopped here. Their own guard ends them, and the `finally` in
// `startAiSplit` takes them out of `running`.
onLocalScopeWiped(() => {
  proposals.clear();
  changed.call();
});

/** Has the service look for the volumes of a set; once at a time for each book. */
export function startAiSplit(bookId: string, title: string): void {
  if (running.has(bookId)) return;
  running.add(bookId);
  // Dropped before the listeners are called, so they never see an old proposal beside a new
  // search.
  proposals.delete(bookId);
  changed.call();
  void showRunning();
  void split(bookId, title).finally(() => {
    running.delete(bookId);
    // Also announces a new proposal: `split` stores it without calling the listeners, who thus
    // learn of it together with the end of the search.
    changed.call();
    void showRunning();
  });
}

const inFront = () =>
  new Promise<void>((resolve) => {
    // Resolves at once in an active app; otherwise it waits for the first return to the front and
    // then stops listening.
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
      // The loop has no other bound than this: the third loss is thrown, and so is the first error
      // of another kind, such as a refusal or being offline.
      if (attempt === MOST_TRIES || !wasLost(error)) throw error;
      await guard(inFront());
    }
  }
}

async function split(bookId: string, title: string): Promise<void> {
  const guard = scopeGuard();
  const { volumeSheet: t, pageEvidence } = await userStrings();
  const route = `/book/${bookId}`;
  try {
    const { volumes, volume_count } = await ask(bookId, guard);
    const proposal = { volumes, count: volume_count ?? null };
    // An empty finding is not kept as a proposal, though an opener still receives it, since the
    // count may be known without titles.
    if (volumes.length > 0) proposals.set(bookId, proposal);
    // Looked up only after the answer, so that a page opened during the search gets it and one
    // closed meanwhile does not.
    const opener = openers.get(bookId);
    if (opener) return opener(proposal);
    if (volumes.length > 0) {
      const detail = pageEvidence.catalogFoundDetail(title);
      notify(t.aiFound, { detail, route: `${route}?listing=1`, unread: true });
    } else {
      const detail = t.aiNoNamesDetail(title, proposal.count ?? 0);
      notify(t.aiNoNames, { detail, route, unread: true });
    }
  } catch (error) {
    if (error instanceof ScopeLeft) return;
    // A refusal is an answer about this set rather than a breakdown, so it gets the milder tone.
    const isRefused = error instanceof ApiError && error.status === 422;
    const detail = t.aiFailDetail(title, errorText(error));
    notify(t.aiFail, { detail, tone: isRefused ? 'info' : 'error', route, unread: true });
  }
}
