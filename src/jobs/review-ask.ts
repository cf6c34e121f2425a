import { Linking } from 'react-native';

import { getMyAccess, isGrownUp } from '@/api/access';
import { isGuestNow } from '@/api/guest';
import { getToken } from '@/api/token';
import { APP_STORE_ID, REGION } from '@/constants/edition';
import { signal } from '@/lib/signal';
import { askForReview, canAskForReview } from '@/platform/store-review';
import { kvGet, kvSet } from '@/store/kv';
import { getTotals } from '@/store/reading-stats';

const SINCE = 'store_review_since';
const LAST_ASK = 'store_review_last_ask';
const DAY_MS = 86_400_000;
const ARM_LIFE_MS = 600_000;
const DAYS_OF_USE = 7;
const DAYS_BETWEEN = 120;
const LOGS = 10;

/** When `armReviewAsk` was last called; 0 if it wasn't, or if the app has tried to ask since. */
export const armedAt = signal(0);

/**
 * Called at a happy moment, when the user has seen a new badge: once the app is quiet, the store
 * may ask for a review.
 */
export const armReviewAsk = (): void => armedAt.set(Date.now());

export async function noteFirstUse(): Promise<void> {
  if (!(await kvGet(SINCE))) await kvSet(SINCE, String(Date.now()));
}

/** Infinity if no valid time is stored under this key. */
async function daysSince(key: string): Promise<number> {
  const at = Number(await kvGet(key));
  return at > 0 && Number.isFinite(at) ? (Date.now() - at) / DAY_MS : Infinity;
}

/** One happy moment leads to one attempt at most. */
export async function maybeRequestReview(): Promise<void> {
  const armed = armedAt.get();
  armedAt.set(0);
  if (!armed || Date.now() - armed > ARM_LIFE_MS || REGION === 'cn') return;
  if (isGuestNow() || !(await getToken())) return;
  if (!isGrownUp(await getMyAccess())) return;
  if (!(await kvGet(SINCE)) || (await daysSince(SINCE)) < DAYS_OF_USE) return;
  if ((await daysSince(LAST_ASK)) < DAYS_BETWEEN) return;
  if ((await getTotals()).count < LOGS || !(await canAskForReview())) return;
  await kvSet(LAST_ASK, String(Date.now()));
  await askForReview();
}

/** The app has no button that leads to the store's review page, since the store asks by itself. */
export const canOpenWriteReview = false;

const STORE_PAGES = process.env.EXPO_PUBLIC_STORE_URL ?? 'https://store.example';

export const openWriteReview = (): Promise<unknown> =>
  Linking.openURL(`${STORE_PAGES}/app/id${APP_STORE_ID}?action=write-review`);
