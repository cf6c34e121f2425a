import { getMyAccess, isGrownUp } from '@/api/access';
import { familyBadges, markFamilyBadgesSeen } from '@/api/contributions';
import { isGuestNow } from '@/api/guest';
import { getToken } from '@/api/token';
import { type FamilyBadges } from '@/api/wire/contributions';
import { notify } from '@/capsule';
import { onSynced } from '@/jobs/on-synced';
import { isRecent } from '@/lib/is-recent';
import { onLocalScopeWiped, scopeGuard } from '@/lib/scope';
import { bumpLocalRev } from '@/store/db';
import { currentStrings } from '@/strings';
import { builtinText, type BuiltinText } from '@/sync/builtin-copy';

import { keptAnswer } from './kept';
import { isTitleKey, recentContrib, withTitles } from './rules';
import { contribTitle } from './texts';

/** A loud notice shows at once, a silent one waits in the inbox. */
type Mode = 'silent' | 'loud';

const WATCH_EVERY_MS = 30 * 60_000;

const kept = keptAnswer<FamilyBadges>('family_badges_cache');
let fetchedAt = 0;
let running: Promise<FamilyBadges | null> | null = null;

// A request that is still under way belongs to the former family. The next family must not get its
// answer.
onLocalScopeWiped(() => {
  fetchedAt = 0;
  running = null;
});

async function maySee(): Promise<boolean> {
  if (isGuestNow() || !(await getToken())) return false;
  return isGrownUp(await getMyAccess());
}

async function fetchBadges(mode: Mode): Promise<FamilyBadges | null> {
  const step = scopeGuard();
  if (!(await step(maySee()))) return null;
  const answer = await step(familyBadges());
  const fresh = { ...answer, badges: withTitles(answer.badges) };
  fetchedAt = Date.now();
  const known = await step(kept.get());
  await step(kept.set(fresh));
  // The log tab shows these badges, and only loads again when local data has changed.
  if (known?.badges.length !== fresh.badges.length) bumpLocalRev();
  const unseen = fresh.badges.filter(({ seen }) => !seen);
  if (unseen.length === 0) return fresh;

  const copy = await step(builtinText('contrib_badge'));
  if (copy.enabled) announce(unseen, copy, mode);
  // The phone itself adds the badges that are titles, so only the others are reported to the
  // service as seen.
  const ids = unseen.filter(({ key }) => !isTitleKey(key)).map(({ id }) => id);
  await step(markFamilyBadgesSeen(ids).catch(() => undefined));
  const told = { ...fresh, badges: fresh.badges.map((badge) => ({ ...badge, seen: true })) };
  await step(kept.set(told));
  return told;
}

function announce(badges: FamilyBadges['badges'], copy: BuiltinText, mode: Mode): void {
  const t = currentStrings();
  const count = badges.length;
  const title =
    count === 1
      ? (copy.get('one') ?? t.contribBadges.receiptOne)
      : (copy.get('many', { '{n}': count }) ?? t.contribBadges.receiptMany(count));
  const [newest] = recentContrib({ badges });
  notify(title, {
    detail: badges.map((badge) => contribTitle(t, badge)).join(t.milestones.sep),
    tone: 'success',
    route: `/milestones?who=me&badge=${encodeURIComponent(newest.id)}`,
    silent: mode === 'silent',
  });
}

/** Asks the service for the badges. Calls that come while it is being asked get the same answer. */
export function loadBadges(mode: Mode = 'silent'): Promise<FamilyBadges | null> {
  if (running) return running;
  const fetching = fetchBadges(mode).finally(() => {
    if (running === fetching) running = null;
  });
  running = fetching;
  return fetching;
}

/** The badges as this phone remembers them, without asking the service. */
export async function cachedBadges(): Promise<FamilyBadges | null> {
  const known = await kept.get();
  return known && { ...known, badges: withTitles(known.badges) };
}

/** Announces new badges after a sync, but asks the service for them at most every half hour. */
export function startContribBadgeWatch(): () => void {
  return onSynced(() => {
    if (isRecent(fetchedAt, WATCH_EVERY_MS)) return;
    fetchedAt = Date.now();
    loadBadges('loud').catch(() => undefined);
  });
}
