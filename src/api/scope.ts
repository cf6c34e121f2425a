import { deleteInboxesOf, reloadInbox, resetCapsule } from '@/capsule';
import { inTurn } from '@/lib/in-turn';
import { finishOnboarding, markOnboarding } from '@/lib/onboarding';
import { currentScopeEpoch, moveScopeEpoch, ScopeLeft, tellLocalScopeWiped } from '@/lib/scope';
import { slot } from '@/lib/slot';
import { getDb, hasFamilyData, localDataRev, resetLocalData } from '@/store/db';
import { kvDel, kvGet, kvSet } from '@/store/kv';
import { type Keeps } from '@/store/reset';
import { sendAgain } from '@/store/sent-rows';

import {
  getCachedChildId,
  refreshAccess,
  setCachedChildId,
  setCachedMembership,
  setCachedPerms,
} from './access';
import { getCachedMembers, getMyUserId } from './family-members';
import { setFamilyOverview } from './family-overview';
import { isGuestNow, setGuestFlag } from './guest';
import { sendAlong } from './send-along';
import { setToken, signInCheck } from './token';
import { type AuthResult, type ScopeResult } from './wire/auth';

export { currentScopeEpoch, onLocalScopeWiped } from '@/lib/scope';

const ACTIVE_FAMILY = 'active_family_id';

/** Lets everything that changes the scope, such as a sign-in, wait for the change before it. */
export const scopeTurn = inTurn();

function forgetScopeMemory(keeps?: Keeps): void {
  resetCapsule();
  tellLocalScopeWiped(keeps);
}

/**
 * Removes the family's data from this phone. Work that began before the wipe, or while it ran, sees
 * that the epoch has moved, and drops its result. Returns false, like `resetLocalData`, if nothing
 * was wiped.
 */
export async function wipeLocalScope(keeps?: Keeps, mayGo = () => true): Promise<boolean> {
  const isDone = await resetLocalData(keeps, () => {
    const goes = mayGo();
    // If the epoch only moved before this transaction, a sync could begin in between and write its
    // cursor after the wipe. The phone would then never get what came before the cursor.
    moveScopeEpoch();
    if (goes) forgetScopeMemory(keeps);
    return goes;
  });
  moveScopeEpoch();
  if (isDone) forgetScopeMemory(keeps);
  return isDone;
}

/** Counts the changes, photos and unfinished work that would be lost with this phone's data. */
export const countUnsentSlot = slot(async (): Promise<number> => 0);

/**
 * Wipes the family's data from this phone, unless more unsent changes than `agreed` would be lost
 * by now: then it returns false and wipes nothing. If something is written between the count and
 * the wipe, it counts again.
 */
async function wipeAgreed(agreed: number, keeps?: Keeps): Promise<boolean> {
  for (;;) {
    const counted = localDataRev();
    if ((await countUnsentSlot.call()) > agreed) return false;
    if (await wipeLocalScope(keeps, () => counted === localDataRev())) return true;
  }
}

/**
 * After this phone's family has become part of another one: sends the unsent changes there, with a
 * token for that family, and then wipes the phone. Changes that come in between are sent, too.
 */
async function moveAlong(token: string): Promise<void> {
  do await sendAlong(token);
  while (!(await wipeLocalScope({ keepWork: true })));
}

/**
 * Wipes the phone for a user who wants to download everything anew. Returns false, like
 * `wipeAgreed`, if more than `agreed` would be lost.
 */
export const resetLocalScope = (agreed = Infinity): Promise<boolean> =>
  scopeTurn(async () => {
    moveScopeEpoch();
    const isDone = await wipeAgreed(agreed, { keepIdentity: true });
    moveScopeEpoch();
    await reloadInbox();
    await refreshAccess();
    return isDone;
  });

type Scope = Pick<AuthResult, 'family_id' | 'membership_status' | 'child_id'>;

/**
 * Whether the phone's data has to go: it belongs to somebody else, or the user still waits to be
 * let into the family and may not see it.
 */
async function mustWipe(scope: Scope, cachedChild: string | null): Promise<boolean> {
  if (cachedChild !== (scope.child_id || null)) return true;
  if (scope.membership_status === 'pending') return true;
  const active = await kvGet(ACTIVE_FAMILY);
  return active ? active !== scope.family_id : hasFamilyData();
}

interface ScopeChange {
  /**
   * For moves that the service has made by itself: a child's own device stays that child's until
   * the next sync says otherwise.
   */
  keepsChild?: boolean;
  /** Wipes the phone even if the family stays the same. Its data is then downloaded again. */
  startsAnew?: boolean;
  /** The token for the family that this phone's own has become part of. Unsent changes go there. */
  tokenAlong?: string | null;
  /**
   * How many unsent changes may be lost. Left out, any number may, as when the service itself moves
   * the phone: the user only hears of that afterwards.
   */
  agreed?: number;
}

/**
 * Takes the phone into this scope, and wipes the data of the former one if need be. If more would
 * be lost than was agreed, it returns false and nothing has changed.
 */
async function ensureFamilyScope(
  scope: Scope,
  { keepsChild, startsAnew, tokenAlong, agreed = Infinity }: ScopeChange = {},
): Promise<boolean> {
  moveScopeEpoch();
  const cachedChild = await getCachedChildId();
  const wipes = startsAnew || (await mustWipe(scope, cachedChild));
  if (wipes && tokenAlong) await moveAlong(tokenAlong);
  else if (wipes && !(await wipeAgreed(agreed, { keepOwner: true }))) return false;
  await kvSet(ACTIVE_FAMILY, scope.family_id);
  await setCachedChildId(keepsChild ? cachedChild : scope.child_id || null);
  const status = scope.membership_status === 'pending' ? 'pending' : 'active';
  await setCachedMembership(status, { announce: false });
  if (wipes) await setCachedPerms({});
  return true;
}

/** Whether the user accepts that unsent changes are lost; `none` if there are no such changes. */
export type Loss = 'none' | 'accepted' | 'refused';

/**
 * Asks the user whether unsent changes may be lost. A sign-in asks, too: when somebody signs out,
 * the app promises that their changes stay on this phone.
 */
export const confirmLossSlot = slot(async (): Promise<Loss> => 'none');

/** Owners and admins may send what others of the family wrote; from anybody else it would be refused. */
async function sendsForOthers(userId: string): Promise<boolean> {
  const newcomer = (await getCachedMembers()).find(({ id }) => id === userId);
  return newcomer?.role === 'owner' || newcomer?.role === 'admin';
}

/** Whether the family on this phone has become part of the family that is signed in to. */
async function isAbsorbed({ absorbed_families: absorbed = [], membership_status }: AuthResult) {
  const active = await kvGet(ACTIVE_FAMILY);
  return membership_status === 'active' && active !== null && absorbed.includes(active);
}

/**
 * Marks all of the family's data as unsent. Called when the service has lost the family: this phone
 * may be the only one that can give it back.
 */
export async function countAllAsUnsent(): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    if (await hasFamilyData(tx)) await sendAgain(tx, 0);
  });
}

/** What the phone keeps about the user who is signed in, and must not show to the next one. */
const ABOUT_USER = ['my_perms', 'my_families', 'contributions_page_cache'];

/** Completes every sign-in. Null if the user refuses to lose the unsent changes on this phone. */
export const finishAuth = (result: AuthResult): Promise<AuthResult | null> =>
  scopeTurn(async () => {
    const before = await getMyUserId();
    const isSame = [result.user_id, ...(result.same_users ?? [])].some((id) => id === before);
    const isNewcomer = before !== null && !isSame;
    const comesAlong = isSame && (await isAbsorbed(result));
    const leavesAll = !comesAlong && (await mustWipe(result, await getCachedChildId()));
    if (leavesAll && result.is_last_copy) await countAllAsUnsent();
    const asks = leavesAll || (isNewcomer && !(await sendsForOthers(result.user_id)));
    const loss = asks ? await confirmLossSlot.call() : 'none';
    if (loss === 'refused') return null;
    const tokenAlong = comesAlong ? result.token : null;
    await ensureFamilyScope(result, { startsAnew: loss === 'accepted', tokenAlong });
    if (isNewcomer) for (const key of ABOUT_USER) await kvDel(key);
    if (isGuestNow()) setGuestFlag(false);
    // Marked before the token is stored: with the token, the app leaves the sign-in page, and these
    // marks tell it where to go.
    if (result.is_new) markOnboarding({ joined: Boolean(result.joined_family) });
    else finishOnboarding();
    if (result.is_new && !result.joined_family) {
      await setFamilyOverview({ children: 0, shelf: 0, logs: 0 }).catch(() => undefined);
    }
    // The id comes before the token. If the app ended between the two in the other order, the new
    // user's readings would be signed with the former user's name.
    await kvSet('user_id', result.user_id);
    await setToken(result.token);
    await refreshAccess();
    await reloadInbox();
    return result;
  });

/**
 * Completes every change of family; throws if the user has signed out meanwhile. If more would be
 * lost than was agreed, it returns false, and the phone stays in its family.
 */
export function adoptFamily(result: ScopeResult, options: ScopeChange = {}): Promise<boolean> {
  const checkSignIn = signInCheck();
  return scopeTurn(async () => {
    const { family_id, membership_status, user_id } = result;
    checkSignIn();
    if (!(await ensureFamilyScope({ family_id, membership_status }, options))) return false;
    if (user_id) await kvSet('user_id', user_id);
    checkSignIn();
    await setToken(result.token);
    await reloadInbox();
    return true;
  });
}

/**
 * Takes the phone into another family when the answer to a sync says that the session is there now.
 * Does nothing if the scope has changed since that sync began, at `epoch`.
 */
export const followSession = (familyId: string, epoch: number): Promise<void> =>
  scopeTurn(async () => {
    if (epoch !== currentScopeEpoch()) return;
    const scope = { family_id: familyId, membership_status: 'active' } as const;
    await ensureFamilyScope(scope, { keepsChild: true });
    await reloadInbox();
  });

/**
 * Signs a deleted account out, and removes its data and its inbox from this phone. If somebody else
 * has signed in meanwhile, it throws, and their data stays.
 */
export const forgetAccount = (userId: string | null): Promise<void> =>
  scopeTurn(async () => {
    if (userId !== (await getMyUserId())) throw new ScopeLeft('superseded');
    await wipeLocalScope();
    if (userId) await deleteInboxesOf(userId);
    await setToken(null);
  });
