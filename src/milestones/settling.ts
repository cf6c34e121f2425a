import { getMyAccess } from '@/api/access';
import { getMyUserId } from '@/api/family-members';
import { isGuestNow } from '@/api/guest';
import { getToken } from '@/api/token';
import { quietly } from '@/lib/in-background';
import { scopeGuard } from '@/lib/scope';
import { listenerSet } from '@/lib/signal';
import { type AnalyticsLog } from '@/store/analytics-logs';
import { type Child } from '@/store/children';
import { kvGet } from '@/store/kv';
import { onRemoteLogs, waitForSyncIdle } from '@/sync';
import { LAST_SYNCED_AT, syncState } from '@/sync/state';

import { type EarnedBadge } from './badge';
import { inboxMilestones } from './badge-news';
import { computeMilestones, loadMilestoneInput, PENDING_LOG_ID } from './milestones';
import { badgeIdNow, loadSeen, markMilestonesSeen } from './seen-badges';

/** New badges that the user's own reading has earned a child. */
export interface BadgeCelebration {
  childId: string | null;
  child: Child | null;
  badges: EarnedBadge[];
}

const celebrations = listenerSet<[BadgeCelebration]>();
let listening = 0;

/** Badges on their way to a poster or the inbox, by child: nobody announces them a second time. */
const settled = new Map<string, Set<string>>();

export function settledOf(childId: string | null): Set<string> {
  const key = childId ?? '-';
  const ids = new Set([...(settled.get(key) ?? [])].map(badgeIdNow));
  settled.set(key, ids);
  return ids;
}

export function subscribeBadgeCelebration(
  listener: (celebration: BadgeCelebration) => void,
): () => void {
  const leave = celebrations.add(listener);
  listening += 1;
  return () => {
    leave();
    listening -= 1;
    if (listening === 0) settled.clear();
  };
}

/** Whether the reading was written down by the user, on this device. */
export const isOwnLog =
  (userId: string | null, foreign: ReadonlySet<string> = new Set()) =>
  ({ id, user_id }: AnalyticsLog): boolean =>
    id === PENDING_LOG_ID || (!foreign.has(id) && (!userId || user_id === userId));

/**
 * Whether the first sync has brought the whole library. Until then, old readings are still
 * arriving, and their badges would look new.
 */
async function libraryIsWhole(): Promise<boolean> {
  if (syncState().catchingUp) await waitForSyncIdle();
  return (await kvGet(LAST_SYNCED_AT)) !== null;
}

interface Settlement {
  /** Whether badges that the user's own readings have earned may come as posters. */
  cards: boolean;
  /** Readings that came from another device. */
  foreign?: ReadonlySet<string>;
}

/** Finds the badges that were not announced yet, and announces them. */
async function settleMilestones(childId: string | null, { cards, foreign }: Settlement) {
  const step = scopeGuard();
  if (isGuestNow() || !(await step(getToken()))) return;
  const access = await step(getMyAccess());
  if (access.pending || (access.isChild && !access.childPerms?.badges)) return;
  if (!(await step(libraryIsWhole()))) return;

  const [input, userId] = await step(Promise.all([loadMilestoneInput(childId), getMyUserId()]));
  // The child belongs to a former family, or was removed.
  if (childId && !input.child) return;
  const { earned } = computeMilestones(input);
  const seen = await step(loadSeen(childId, earned));
  const known = settledOf(childId);
  const fresh = earned.filter(({ id }) => !seen.has(id) && !known.has(id));
  const isOwn = isOwnLog(userId, foreign);
  const own = fresh.filter(({ log }) => isOwn(log));
  const others = fresh.filter(({ log }) => !isOwn(log));
  // Without a `CelebrationHost` to show posters, the user's own badges wait for the next check.
  const shown = cards && listening > 0 ? own : [];
  for (const { id } of [...shown, ...others]) known.add(id);

  const { child } = input;
  if (shown.length > 0) celebrations.call({ childId, child, badges: shown });
  inboxMilestones(others, child?.name, childId, true);
  await markMilestonesSeen(
    childId,
    others.map(({ id }) => id),
  );
}

/** Called after a reading was saved: shows the badges that the reading has earned. */
export const checkMilestones = (childId: string | null): Promise<void> =>
  quietly('milestones', settleMilestones(childId, { cards: true }));

/**
 * Announces the badges that readings from other devices have earned. All readings that a sync
 * brings are checked together.
 */
export function startMilestoneWatch(): () => void {
  let arrived = new Map<string, Set<string>>();
  const settleAll = async () => {
    await waitForSyncIdle();
    const byChild = arrived;
    arrived = new Map();
    for (const [childId, foreign] of byChild) {
      await quietly('milestones', settleMilestones(childId, { cards: false, foreign }));
    }
  };
  return onRemoteLogs((logs) => {
    const waits = arrived.size > 0;
    for (const { id, child_id } of logs) {
      if (!child_id) continue;
      arrived.set(child_id, (arrived.get(child_id) ?? new Set()).add(id));
    }
    if (!waits && arrived.size > 0) void settleAll();
  });
}
