import { setChildReadyName } from '@/lib/onboarding';
import { scopeGuard, ScopeLeft } from '@/lib/scope';
import { kvGet, kvKeep } from '@/store/kv';
import { subscribeLocalData, subscribeSent } from '@/store/local-changes';
import { keepUser } from '@/store/signer';

import {
  getMyAccess,
  setCachedChildId,
  setCachedChildPerms,
  setCachedMembership,
  setCachedPerms,
} from './access';
import { ApiError, connectionLost, unreachable } from './errors';
import { getMyUserId, MY_FAMILIES } from './family-members';
import { setFamilyOverview } from './family-overview';
import { adoptFamilySnapshot, adoptInvites } from './family-snapshot';
import { keptMe } from './kept-me';
import { get, path, post, request } from './request';
import {
  adoptFamily,
  confirmLossSlot,
  countUnsentSlot,
  finishAuth,
  forgetAccount,
  scopeTurn,
} from './scope';
import { sendAlong } from './send-along';
import { getServerUrl } from './server';
import { getToken, setToken, signInCheck } from './token';
import { bringChanges } from './unknown-books';
import { type AuthResult, type HeldFamily, type ScopeRequest, type ScopeResult } from './wire/auth';
import { type MeRecord } from './wire/family';

export type { AuthResult, ScopeResult } from './wire/auth';
export type { MeRecord } from './wire/family';

/**
 * Refuses an answer without a token. It isn't the service's: at a mistyped address, something else
 * may answer, such as a router.
 */
async function withToken<T extends { token: string }>(asked: Promise<T | null>): Promise<T> {
  const answer = await asked;
  if (!answer?.token) throw unreachable(await getServerUrl());
  return answer;
}

async function askToSignIn(to: string, about: object, timeoutMs = 30_000): Promise<AuthResult> {
  const held: HeldFamily = { held_family: await kvGet('active_family_id') };
  const body = { ...about, ...held };
  return withToken(request<AuthResult>(to, { method: 'POST', body, auth: false, timeoutMs }));
}

/**
 * Signs the phone in with the service's answer. Returns null if the user refuses to lose the unsent
 * changes on this phone. A new session that isn't used, for this reason or after a failure, ends at
 * once.
 */
async function takeUp(answer: AuthResult): Promise<AuthResult | null> {
  const taken = await finishAuth(answer).catch((failure) => {
    endSession(answer.token);
    throw failure;
  });
  if (!taken) endSession(answer.token);
  return taken;
}

/** Doesn't wait for the answer: users can sign out even when the service can't be reached. */
function endSession(token: string): void {
  const ending = { method: 'POST', auth: false, token, timeoutMs: 8000 } as const;
  void request('/auth/logout', ending).catch(() => undefined);
}

const signIn = async (to: string, body: object): Promise<AuthResult | null> =>
  takeUp(await askToSignIn(to, body));

export const login = (account: string, password: string) =>
  signIn('/auth/login', { account, password });

interface SmsLogin {
  phone: string;
  code: string;
  displayName?: string;
  invite?: string | null;
  agreement?: string | null;
}

export const loginWithSms = ({ phone, code, displayName = '', invite, agreement }: SmsLogin) =>
  signIn('/auth/sms/login', {
    phone,
    code,
    display_name: displayName,
    invite_code: invite?.trim() || null,
    agreement_version: agreement || null,
  });

interface Registration {
  email: string;
  password: string;
  displayName: string;
  invite?: string | null;
  agreement?: string | null;
  code?: string;
}

export const register = ({
  email,
  password,
  displayName,
  invite,
  agreement,
  code = '',
}: Registration) =>
  signIn('/auth/register', {
    email,
    password,
    code: code.trim(),
    display_name: displayName,
    invite_code: invite?.trim() || null,
    agreement_version: agreement || null,
  });

export const confirmPasswordReset = (account: string, code: string, newPassword: string) =>
  signIn('/auth/reset/confirm', { account, code, new_password: newPassword });

/** Makes this device a child's own, by the code on a parent's phone. */
export async function pairChildDevice(code: string): Promise<AuthResult | null> {
  const result = await askToSignIn('/auth/child-pair', { code }, 20_000);
  setChildReadyName(result.child_name || null);
  return takeUp(result);
}

/**
 * A change of family that got no answer may have happened all the same. So this asks the service in
 * which family the session is now; otherwise a user who tries again might make a second family. A
 * browser may have repeated the request by itself, and the service then answers `session_moved`.
 */
async function findLostChange(failure: unknown): Promise<ScopeResult> {
  if (!(failure instanceof ApiError)) throw failure;
  if (failure.status > 0 && failure.code !== 'session_moved') throw failure;
  const now = await post<ScopeResult>('/auth/rescope', {}, 15_000).catch(() => null);
  if (!now?.token || now.family_id === (await kvGet('active_family_id'))) throw failure;
  // This phone's family has become part of another one. The next sync goes there, and takes the
  // unsent changes along.
  if (now.gone?.reason === 'merged') throw failure;
  return now;
}

/**
 * Has the service move the user to another family, and takes the phone there, too. What is unsent
 * at the beginning may be lost: the user has just been asked about that.
 */
async function changeFamily(to: string, body: object = {}): Promise<ScopeResult> {
  let agreed = await countUnsentSlot.call();
  const checkSignIn = signInCheck();
  // If some of these changes are sent after all, fewer may be lost from then on. Otherwise newer
  // changes, about which the user wasn't asked, could be lost in their place.
  const count = async () => {
    agreed = Math.min(agreed, await countUnsentSlot.call());
  };
  const stops = [subscribeLocalData(count), subscribeSent(count)];
  const leave = () => stops.forEach((stop) => stop());
  const asked = post<ScopeResult>(to, body).finally(checkSignIn).catch(findLostChange);
  const result = await withToken(asked).finally(checkSignIn).finally(leave);
  if (await adoptFamily(result, { agreed })) return result;
  // Something was written while the answer was on its way, and belongs to the former family. So the
  // phone returns there, sends it, and then moves to the new family again.
  await rescopeSession();
  await bringChanges.call(20_000);
  if ((await confirmLossSlot.call()) === 'refused') throw new ScopeLeft('superseded');
  await changeFamily('/family/switch', { family_id: result.family_id });
  return result;
}

export const createFamily = (name?: string | null) =>
  changeFamily('/family/create', { name: name?.trim() || null });

export const joinFamilyByCode = (code: string) =>
  changeFamily('/family/join', { invite_code: code.trim() });

export const acceptFamilyInvite = (inviteId: string) =>
  changeFamily(path`/family/invites/${inviteId}/accept`);

export const switchFamily = (familyId: string) =>
  changeFamily('/family/switch', { family_id: familyId });

export const leaveFamily = () => changeFamily('/family/leave');

/**
 * Brings the session back to the family whose data the phone has. The service may have moved the
 * session to another family without the phone hearing of that. What was written on the phone since
 * then belongs to the phone's family. If the user isn't in that family any more, the service names
 * another one.
 */
export async function rescopeSession(): Promise<ScopeResult> {
  const guard = scopeGuard();
  const holds: ScopeRequest = { family_id: await kvGet('active_family_id') };
  const result = await guard(withToken(post<ScopeResult>('/auth/rescope', holds)));
  const comesAlong = result.membership_status === 'active' && result.gone?.reason === 'merged';
  const tokenAlong = comesAlong ? result.token : null;
  // Most changes are sent here, while the app can still be used; `adoptFamily` only sends the rest.
  if (tokenAlong) await guard(sendAlong(tokenAlong));
  await adoptFamily(result, { keepsChild: true, tokenAlong });
  return result;
}

/** The family's data stays on the phone. The next sign-in decides whether it is kept. */
export async function logout(): Promise<void> {
  const token = await getToken();
  await setToken(null);
  if (token) endSession(token);
}

/**
 * Signs out a phone that has a token, but doesn't know the service's address: only the sign-in page
 * asks for that. iOS keeps the token of a deleted app, and earlier versions stored no address
 * beside it.
 */
export async function logoutWithoutService(): Promise<void> {
  if (!(await getServerUrl()) && (await getToken())) await setToken(null);
}

const isDeactivated = (failure: unknown) =>
  failure instanceof ApiError && failure.code === 'account_deactivated';

/**
 * A request to delete the account that got no answer may have succeeded all the same. Then the
 * service refuses the next request with `account_deactivated`. This request carries the token from
 * before, since a sync may have been refused already, which has signed the phone out.
 */
async function findLostEnd(failure: unknown, token: string | null): Promise<number> {
  const asking = { auth: false, token: token ?? undefined, timeoutMs: 15_000 };
  const next = isDeactivated(failure)
    ? failure
    : await request('/me', asking).catch((error) => error);
  if (isDeactivated(next)) return 0;
  throw failure;
}

/** Returns how many devices the service has signed out; 0 if its answer was lost. */
export async function deactivateAccount(): Promise<number> {
  const [userId, token] = await Promise.all([getMyUserId(), getToken()]);
  const revoked = await post<{ revoked_sessions?: number } | null>(
    '/me/deactivate',
    undefined,
    20_000,
  )
    // The phone forgets everything next. An answer without this number may be a hotspot's, and must
    // not lead to that.
    .then((answer) => answer?.revoked_sessions ?? Promise.reject(connectionLost()))
    .catch((failure) => findLostEnd(failure, token));
  await forgetAccount(userId);
  return revoked;
}

/**
 * Asks who the user is, and keeps what the service says about them and their family. A sync that
 * was refused asks as well, with `maySync` off: another sync would be refused, too, and ask again,
 * without end.
 */
export async function fetchMe({ maySync = true } = {}): Promise<MeRecord> {
  const keep = keptMe.ask();
  const me = await get<MeRecord>('/me', 20_000);
  await scopeTurn(async () => {
    if (keep(me)) await adoptMe(me, maySync);
  });
  return me;
}

async function adoptMe(me: MeRecord, maySync: boolean): Promise<void> {
  const { family, user_id: userId } = me;
  await keepUser(userId);
  await setCachedChildId(me.child_id);
  await setCachedChildPerms(me.child_perms);
  const { merge } = family;
  await adoptFamilySnapshot(
    {
      name: family.name,
      members: family.members,
      child_accounts: family.child_accounts,
      merge_incoming:
        merge?.direction === 'incoming'
          ? { id: merge.id, from_name: merge.theirs?.name ?? '' }
          : null,
    },
    { announce: false },
  );
  await kvKeep(MY_FAMILIES, JSON.stringify(me.families ?? []));
  await adoptInvites(me.invites, { announce: false });

  const mine = family.members?.find(({ id }) => id === userId);
  // As long as the user waits to be let in, the service tells them counts of zero, which doesn't
  // mean that the family has nothing.
  if (mine?.membership_status !== 'pending') {
    await setFamilyOverview(me.overview).catch(() => undefined);
  }
  if (!mine) return;
  await setCachedPerms(mine.role === 'member' ? mine.perms : {});
  const status = mine.membership_status === 'pending' ? 'pending' : 'active';
  if (status === 'active' && (await getMyAccess()).pending) {
    // The user has just been let in. They count as waiting until a sync has brought the family's
    // books; otherwise the shelf would look empty.
    if (maySync) bringChanges.call(Infinity).catch(() => undefined);
  } else {
    await setCachedMembership(status);
  }
}
