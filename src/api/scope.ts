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

/** Whoever changes or adopts what the local data belongs to waits for the one before. */
export const scopeTurn = inTurn();

function forgetScopeMemory(keeps?: Keeps): void {
  resetCapsule();
  tellLocalScopeWiped(keeps);
}

/**
 * Removes the family's data from this phone. Work that began before the wipe, or while it ran, finds
 * the epoch moved and drops what it holds. Answers as `resetLocalData` does.
 */
export async function wipeLocalScope(keeps?: Keeps, mayGo = () => true): Promise<boolean> {
  const isDone = await resetLocalData(keeps, () => {
    const goes = mayGo();
    // Moved earlier, it would let a sync that begins before the wipe write its cursor after it.
    moveScopeEpoch();
    if (goes) forgetScopeMemory(keeps);
    return goes;
  });
  moveScopeEpoch();
  if (isDone) forgetScopeMemory(keeps);
  return isDone;
}

/** How much would be lost with what is on this phone. */
export const countUnsentSlot = slot(async (): Promise<number> => 0);

/**
 * Wipes only what the user has agreed to lose: false, and all is still there, if it is more by now.
 * What is written after it was counted makes it count again.
 */
async function wipeAgreed(agreed: number, keeps?: Keeps): Promise<boolean> {
  for (;;) {
    const counted = localDataRev();
    if ((await countUnsentSlot.call()) > agreed) return false;
    if (await wipeLocalScope(keeps, () => counted === localDataRev())) return true;
  }
}

/** Into the family that this one has become part of: the token is for that. */
async function moveAlong(token: string): Promise<void> {
  do await sendAlong(token);
  while (!(await wipeLocalScope({ keepWork: true })));
}

/** The user's own way to download everything anew; false as `wipeAgreed`. */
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

/** Whether what is on this phone belongs to somebody else, or may no longer be seen. */
async function mustWipe(scope: Scope, cachedChild: string | null): Promise<boolean> {
  if (cachedChild !== (scope.child_id || null)) return true;
  if (scope.membership_status === 'pending') return true;
  const active = await kvGet(ACTIVE_FAMILY);
  return active ? active !== scope.family_id : hasFamilyData();
}

interface ScopeChange {
  /**
   * A child's device keeps being the child's when the service moves it by itself: the next sync confirms
   * or ends that.
   */
  keepsChild?: boolean;
  /** Even the same family's data is downloaded again. */
  startsAnew?: boolean;
  /** For the family that the one before has become part of. */
  tokenAlong?: string | null;
  /** How much may be lost; what the service itself has moved is told afterwards. */
  agreed?: number;
}

/** False, and nothing has changed, where more would be lost than was agreed. */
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

/** What the user has said about changes that wait to be sent; `none`: there are none. */
export type Loss = 'none' | 'accepted' | 'refused';

/** Asks whether changes that wait to be sent may be lost; signing out has promised to keep them. */
export const confirmLossSlot = slot(async (): Promise<Loss> => 'none');

/** Owners and admins may send what others of the family wrote; from anybody else it would be refused. */
async function sendsForOthers(userId: string): Promise<boolean> {
  const newcomer = (await getCachedMembers()).find(({ id }) => id === userId);
  return newcomer?.role === 'owner' || newcomer?.role === 'admin';
}

/** Whether the family on this phone has become part of the one that is signed in to. */
async function isAbsorbed({ absorbed_families: absorbed = [], membership_status }: AuthResult) {
  const active = await kvGet(ACTIVE_FAMILY);
  return membership_status === 'active' && active !== null && absorbed.includes(active);
}

/** The service has lost the family: this phone may be the only one that can give it back. */
export async function countAllAsUnsent(): Promise<void> {
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    if (await hasFamilyData(tx)) await sendAgain(tx, 0);
  });
}

/** What the phone knows about whoever is signed in, and the next one must not see. */
const ABOUT_USER = ['my_perms', 'my_families', 'contributions_page_cache'];

/** Completes every sign-in; null when the user would rather keep what the phone holds. */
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
    // Marked before the token is there, since that is what moves the app on.
    if (result.is_new) markOnboarding({ joined: Boolean(result.joined_family) });
    else finishOnboarding();
    if (result.is_new && !result.joined_family) {
      await setFamilyOverview({ children: 0, shelf: 0, logs: 0 }).catch(() => undefined);
    }
    // The other way round, an app that ends in between would sign for whoever was here before.
    await kvSet('user_id', result.user_id);
    await setToken(result.token);
    await refreshAccess();
    await reloadInbox();
    return result;
  });

/**
 * Completes every change of family, unless whoever asked for it has signed out meanwhile. False where
 * the phone has to stay, since more would be lost than was agreed.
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

/** The session is in another family by now, as an answer to work that began at `epoch` says. */
export const followSession = (familyId: string, epoch: number): Promise<void> =>
  scopeTurn(async () => {
    if (epoch !== currentScopeEpoch()) return;
    const scope = { family_id: familyId, membership_status: 'active' } as const;
    await ensureFamilyScope(scope, { keepsChild: true });
    await reloadInbox();
  });

/** The account is gone, and nothing of it stays here. Whoever uses the phone by now keeps it as it is. */
export const forgetAccount = (userId: string | null): Promise<void> =>
  scopeTurn(async () => {
    if (userId !== (await getMyUserId())) throw new ScopeLeft('superseded');
    await wipeLocalScope();
    if (userId) await deleteInboxesOf(userId);
    await setToken(null);
  });
