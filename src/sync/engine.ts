import { getCachedChildId, getMyAccess } from '@/api/access';
import { keepFirstChild } from '@/api/current-child';
import { ApiError, errorText } from '@/api/errors';
import { FAMILY_NAME, getMyUserId } from '@/api/family-members';
import { isGuestNow } from '@/api/guest';
import { bringChanges } from '@/api/unknown-books';
import { fetchMe, rescopeSession } from '@/api/session';
import { setToken } from '@/api/token';
import { currentScopeEpoch, ScopeLeft } from '@/lib/scope';
import { ask } from '@/platform/dialog';
import { tellBack } from '@/platform/network';
import { kvGet } from '@/store/kv';
import { currentStrings } from '@/strings';

import { announceFamilyGone } from './family-gone';
import { sendWhatIsLost, syncPage } from './page';
import { LAST_SYNCED_AT, onSyncState, refreshState, syncState, type SyncState } from './state';

const MOST_PAGES = 20;
const LONG_AWAY_MS = 3 * 86_400_000;
const AUTO_MS = 180_000;

let running = false;

/**
 * How a pass ended. `superseded`: the scope has changed meanwhile, so a new pass has to begin.
 * `family-gone`: the user doesn't belong to this phone's family any more, or the session is for
 * another one. `done`: in any other way, with or without an error.
 */
type Ending = 'done' | 'superseded' | 'family-gone';

/**
 * Exchanges what has changed since the last pass. If a pass is already running, returns the present
 * state at once. Errors are noted in the state, not thrown, so callers needn't wait or catch.
 */
export async function sync(): Promise<SyncState> {
  if (isGuestNow()) return syncState();
  if (running) return { ...syncState(), running };
  running = true;
  const hadFailed = syncState().error !== null;
  let ending: Ending = 'done';
  let error: string | null = null;
  const epoch = currentScopeEpoch();
  try {
    const last = await kvGet(LAST_SYNCED_AT);
    const catchingUp = last !== null && Date.now() - Date.parse(last) > LONG_AWAY_MS;
    await refreshState({ running: true, catchingUp, error: null });
    // An app that was installed again may be signed in without knowing its user. Its rows then name
    // no author until `fetchMe` adds one, which has to happen before they are sent.
    if (!(await getMyUserId())) await fetchMe();
    await runPages(epoch);
  } catch (failure) {
    if (epoch !== currentScopeEpoch()) ending = 'superseded';
    else if (failure instanceof ApiError && failure.familyGone) ending = 'family-gone';
    else error = settleFailure(failure);
  } finally {
    running = false;
  }
  await refreshState({ running: false, catchingUp: false, error });

  if (ending === 'superseded') return sync();
  if (ending === 'family-gone' && (await recoverFromFamilyGone())) return sync();
  if (hadFailed && !error) tellBack();
  return syncState();
}

async function runPages(epoch: number): Promise<void> {
  // What the family did before a first download isn't news, even if that download broke off and
  // goes on now. If an update of the app downloads everything again, things that this phone doesn't
  // have yet are news.
  const historic = !(await kvGet(LAST_SYNCED_AT));
  // During a first download, the family’s first child may still be on its way.
  if (!historic) await keepFirstChild();
  const pushedInRound = new Set<string>();
  await sendWhatIsLost(epoch);
  for (let page = 1; page <= MOST_PAGES; page++) {
    const atCap = page === MOST_PAGES;
    const { more, pushMore } = await syncPage({ historic, atCap, epoch, pushedInRound });
    if (!more && !pushMore) return;
    if (page === 1 && more) await refreshState({ catchingUp: true });
  }
}

/**
 * Returns what the user reads about a failure. Also signs out if the session has ended, and asks
 * for the user's rights if the service has refused the sync.
 */
function settleFailure(failure: unknown): string {
  if (failure instanceof ApiError && failure.isAuthError) {
    setToken(null).catch(() => undefined);
    const { common, errors } = currentStrings();
    // The sign-in page opens next, and doesn't show how the sync went. Without a code, the refusal
    // comes from the app itself: nobody was signed in.
    const buttons = [{ label: common.ok, answer: 'ok' }];
    if (failure.code) void ask({ title: errorText(failure), buttons });
    return errors.sessionExpired;
  }
  // Somebody may have changed what the user is allowed to do.
  if (failure instanceof ApiError && failure.status === 403) {
    fetchMe({ maySync: false }).catch(() => undefined);
  }
  return errorText(failure);
}

let recovery: Promise<boolean> | null = null;

/**
 * Brings the session back to this phone's family. If the user isn't in that family any more, takes
 * the phone into another of the user's families. Returns false if that fails. Calls at the same time
 * share one attempt.
 */
function recoverFromFamilyGone(): Promise<boolean> {
  recovery ??= recover().finally(() => (recovery = null));
  return recovery;
}

async function recover(): Promise<boolean> {
  const [wasPending, familyName, isChild] = await Promise.all([
    getMyAccess().then(
      ({ pending }) => pending,
      () => false,
    ),
    kvGet(FAMILY_NAME).catch(() => null),
    getCachedChildId().then(Boolean, () => false),
  ]);
  try {
    const { gone, name } = await rescopeSession();
    if (gone && !isChild) {
      const goneName = gone.name || familyName || '';
      const news = { goneName, reason: gone.reason, wasPending, nowName: name ?? null };
      await announceFamilyGone(news).catch(() => undefined);
    }
    return true;
  } catch (failure) {
    if (failure instanceof ScopeLeft) return true;
    await refreshState({ error: settleFailure(failure) });
    return false;
  }
}

/** True once no pass runs; false when the time runs out first. */
export function waitForSyncIdle(ms = Infinity): Promise<boolean> {
  if (!running) return Promise.resolve(true);
  return new Promise((resolve) => {
    const end = (idle: boolean) => {
      leave();
      clearTimeout(timer);
      resolve(idle);
    };
    const leave = onSyncState((state) => {
      if (!state.running && !running) end(true);
    });
    const timer = ms === Infinity ? undefined : setTimeout(() => end(false), ms);
  });
}

/**
 * Brings what the service knows now, in a pass that begins after this call. If `ms` run out first,
 * the returned state says that a pass is still running. That pass goes on all the same.
 */
export async function syncFresh(ms = Infinity): Promise<SyncState> {
  const deadline = Date.now() + ms;
  const left = () => Math.max(0, deadline - Date.now());
  const busy = () => ({ ...syncState(), running: true });

  if (!(await waitForSyncIdle(left()))) return busy();
  // Another caller has begun a pass meanwhile, which is as fresh.
  if (running) return (await waitForSyncIdle(left())) ? syncState() : busy();
  const pass = sync();
  if (ms === Infinity) return pass;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<SyncState>((resolve) => {
    timer = setTimeout(() => resolve(busy()), left());
  });
  return Promise.race([pass, tooLate]).finally(() => clearTimeout(timer));
}

bringChanges.fill(syncFresh);

/** Syncs at once, and then every `everyMs`. Returns a function that ends this. */
export function startAutoSync(everyMs = AUTO_MS): () => void {
  void sync();
  const timer = setInterval(() => void sync(), everyMs);
  return () => clearInterval(timer);
}
