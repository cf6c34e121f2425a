import { deleteInboxesOf, reloadInbox, resetCapsule } from '@/capsule';
import { inTurn } from '@/lib/in-turn';
import { finishOnboarding, markOnboarding } from '@/lib/onboarding';
import { currentScopeEpoch, moveScopeEpoch, tellLocalScopeWiped } from '@/lib/scope';
import { slot } from '@/lib/slot';
import { hasFamilyData, resetLocalData } from '@/store/db';
import { kvGet, kvSet } from '@/store/kv';

import {
  getCachedChildId,
  refreshAccess,
  setCachedChildId,
  setCachedMembership,
  setCachedPerms,
} from './access';
import { setFamilyOverview } from './family-overview';
import { isGuestNow, setGuestFlag } from './guest';
import { setToken } from './token';
import { type AuthResult, type ScopeResult } from './wire/auth';

export { currentScopeEpoch, onLocalScopeWiped } from '@/lib/scope';

const ACTIVE_FAMILY = 'active_family_id';

/** Whoever changes or adopts what the local data belongs to waits for the one before. */
export const scopeTurn = inTurn();

function forgetScopeMemory(): void {
  resetCapsule();
  tellLocalScopeWiped();
}

/**
 * Removes the family's data from this phone. Work that began before the wipe, or while it ran, finds
 * the epoch moved and drops what it holds.
 */
export async function wipeLocalScope(options?: { keepIdentity?: boolean }): Promise<void> {
  moveScopeEpoch();
  forgetScopeMemory();
  await resetLocalData(options);
  moveScopeEpoch();
  forgetScopeMemory();
}

/** The user's own way to download everything anew. */
export const resetLocalScope = (): Promise<void> =>
  scopeTurn(async () => {
    moveScopeEpoch();
    await wipeLocalScope({ keepIdentity: true });
    moveScopeEpoch();
    await reloadInbox();
    await refreshAccess();
  });

type Scope = Pick<AuthResult, 'family_id' | 'membership_status' | 'child_id'>;

/** Whether what is on this phone belongs to somebody else, or may no longer be seen. */
async function mustWipe(scope: Scope, cachedChild: string | null): Promise<boolean> {
  if (cachedChild !== (scope.child_id || null)) return true;
  if (scope.membership_status === 'pending') return true;
  const active = await kvGet(ACTIVE_FAMILY);
  return active ? active !== scope.family_id : hasFamilyData();
}

async function ensureFamilyScope(scope: Scope, { keepsChild = false } = {}): Promise<void> {
  moveScopeEpoch();
  const cachedChild = await getCachedChildId();
  const wipes = await mustWipe(scope, cachedChild);
  if (wipes) await wipeLocalScope();
  await kvSet(ACTIVE_FAMILY, scope.family_id);
  await setCachedChildId(keepsChild ? cachedChild : scope.child_id || null);
  const status = scope.membership_status === 'pending' ? 'pending' : 'active';
  await setCachedMembership(status, { announce: false });
  if (wipes) await setCachedPerms({});
}

/** Asks whether changes that wait to be sent may be lost; signing out has promised to keep them. */
export const confirmLossSlot = slot(async (): Promise<boolean> => true);

/** Completes every sign-in; null when the user would rather keep what the phone holds. */
export const finishAuth = (result: AuthResult): Promise<AuthResult | null> =>
  scopeTurn(async () => {
    const wipes = await mustWipe(result, await getCachedChildId());
    if (wipes && !(await confirmLossSlot.call())) return null;
    await ensureFamilyScope(result);
    if (isGuestNow()) setGuestFlag(false);
    // Marked before the token is there, since that is what moves the app on.
    if (result.is_new) markOnboarding({ joined: Boolean(result.joined_family) });
    else finishOnboarding();
    if (result.is_new && !result.joined_family) {
      await setFamilyOverview({ children: 0, shelf: 0, logs: 0 }).catch(() => undefined);
    }
    await setToken(result.token);
    await kvSet('user_id', result.user_id);
    await reloadInbox();
    return result;
  });

/**
 * Another family, the same user. A child's device keeps being the child's when the service moves it
 * by itself: the next sync confirms or ends that.
 */
async function changeFamily(scope: Scope, options: { keepsChild: boolean }): Promise<void> {
  const userId = await kvGet('user_id');
  await ensureFamilyScope(scope, options);
  if (userId) await kvSet('user_id', userId);
}

/** Completes every change of family. */
export const adoptFamily = (result: ScopeResult, { keepsChild = false } = {}): Promise<void> =>
  scopeTurn(async () => {
    const { family_id, membership_status } = result;
    await changeFamily({ family_id, membership_status }, { keepsChild });
    await setToken(result.token);
    await reloadInbox();
  });

/** The session is in another family by now, as an answer to work that began at `epoch` says. */
export const followSession = (familyId: string, epoch: number): Promise<void> =>
  scopeTurn(async () => {
    if (epoch !== currentScopeEpoch()) return;
    const scope = { family_id: familyId, membership_status: 'active' } as const;
    await changeFamily(scope, { keepsChild: true });
    await reloadInbox();
  });

/** The account is gone, and nothing of it stays here. */
export const forgetAccount = (): Promise<void> =>
  scopeTurn(async () => {
    const userId = await kvGet('user_id');
    await wipeLocalScope();
    if (userId) await deleteInboxesOf(userId);
    await setToken(null);
  });
