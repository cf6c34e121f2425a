import { getCachedChildId, getMyAccess } from '@/api/access';
import { ApiError, errorText } from '@/api/errors';
import { FAMILY_NAME, getMyUserId } from '@/api/family-members';
import { isGuestNow } from '@/api/guest';
import { bringChanges } from '@/api/unknown-books';
import { fetchMe, rescopeSession } from '@/api/session';
import { setToken } from '@/api/token';
import { currentScopeEpoch, ScopeLeft } from '@/lib/scope';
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

/** How a pass ended: by itself, or because something else has to happen before the next one. */
type Ending = 'done' | 'superseded' | 'family-gone';

/**
 * Exchanges what has changed since the last pass. While one runs, another call answers at once with
 * how things stand. Failures end in the state, so that nobody has to wait or catch.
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
    // Otherwise what this phone has written would go out without a name.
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
  // An update may pull everything once more, and with it what is new. Only a first download brings no news,
  // nor does what is left of one that broke off.
  const historic = !(await kvGet(LAST_SYNCED_AT));
  const pushedInRound = new Set<string>();
  await sendWhatIsLost(epoch);
  for (let page = 1; page <= MOST_PAGES; page++) {
    const atCap = page === MOST_PAGES;
    const { more, pushMore } = await syncPage({ historic, atCap, epoch, pushedInRound });
    if (!more && !pushMore) return;
    if (page === 1 && more) await refreshState({ catchingUp: true });
  }
}

/** What the user reads about a failure, and what else has to follow from it. */
function settleFailure(failure: unknown): string {
  if (failure instanceof ApiError && failure.isAuthError) {
    setToken(null).catch(() => undefined);
    return currentStrings().errors.sessionExpired;
  }
  // Somebody has taken a permission away.
  if (failure instanceof ApiError && failure.status === 403) {
    fetchMe({ maySync: false }).catch(() => undefined);
  }
  return errorText(failure);
}

let recovery: Promise<boolean> | null = null;

/** The family no longer holds the user, who goes on in another one. */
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
 * Brings what the service knows now, in a pass that begins after this call. A state that still runs
 * means that the time was not enough; the pass goes on.
 */
export async function syncFresh(ms = Infinity): Promise<SyncState> {
  const deadline = Date.now() + ms;
  const left = () => Math.max(0, deadline - Date.now());
  const busy = () => ({ ...syncState(), running: true });

  if (!(await waitForSyncIdle(left()))) return busy();
  // Somebody else has begun a pass meanwhile, which is as fresh.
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

/** Syncs now and then again and again; returns what ends it. */
export function startAutoSync(everyMs = AUTO_MS): () => void {
  void sync();
  const timer = setInterval(() => void sync(), everyMs);
  return () => clearInterval(timer);
}
