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

/** Something else may answer at a mistyped address, such as a router with its own page. */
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
 * Null when the user would rather keep what the phone holds. A session that the phone doesn't take up
 * ends at once.
 */
async function takeUp(answer: AuthResult): Promise<AuthResult | null> {
  const taken = await finishAuth(answer).catch((failure) => {
    endSession(answer.token);
    throw failure;
  });
  if (!taken) endSession(answer.token);
  return taken;
}

/** Nobody waits for it: a service that can't be reached keeps no phone signed in. */
function endSession(token: string): void {
  const ending = { method: 'POST', auth: false, token, timeoutMs: 8000 } as const;
  void request('/auth/logout', ending).catch(() => undefined);
}

const signIn = async (to: string, body: object): Promise<AuthResult | null> =>
  takeUp(await askToSignIn(to, body));

export const login = (account: string, password: string) =>
  signIn('/auth/login', { account, password });

export interface SmsLogin {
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

export interface Registration {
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
 * Without an answer the change may have happened all the same. Where the session is now tells, so
 * that nobody makes a second family by trying again. A browser may try again by itself, and hears
 * that the session has moved.
 */
async function findLostChange(failure: unknown): Promise<ScopeResult> {
  if (!(failure instanceof ApiError)) throw failure;
  if (failure.status > 0 && failure.code !== 'session_moved') throw failure;
  const now = await post<ScopeResult>('/auth/rescope', {}, 15_000).catch(() => null);
  if (!now?.token || now.family_id === (await kvGet('active_family_id'))) throw failure;
  // The family has become part of another one: the next sync takes along what waits on this phone.
  if (now.gone?.reason === 'merged') throw failure;
  return now;
}

/** What waits to be sent by now may be lost: the user has just been asked about that. */
async function changeFamily(to: string, body: object = {}): Promise<ScopeResult> {
  let agreed = await countUnsentSlot.call();
  const checkSignIn = signInCheck();
  // What is sent after all isn't lost any more, and nothing newer may be in its place.
  const count = async () => {
    agreed = Math.min(agreed, await countUnsentSlot.call());
  };
  const stops = [subscribeLocalData(count), subscribeSent(count)];
  const leave = () => stops.forEach((stop) => stop());
  const asked = post<ScopeResult>(to, body).finally(checkSignIn).catch(findLostChange);
  const result = await withToken(asked).finally(checkSignIn).finally(leave);
  if (await adoptFamily(result, { agreed })) return result;
  // What was written while the answer was on its way belongs to the family before.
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
 * Goes on in the family whose data the phone has, even if the service has heard of a change and the
 * phone has not: what was written since belongs there. Where it can't be, the service says where to go.
 */
export async function rescopeSession(): Promise<ScopeResult> {
  const guard = scopeGuard();
  const holds: ScopeRequest = { family_id: await kvGet('active_family_id') };
  const result = await guard(withToken(post<ScopeResult>('/auth/rescope', holds)));
  const comesAlong = result.membership_status === 'active' && result.gone?.reason === 'merged';
  const tokenAlong = comesAlong ? result.token : null;
  // Most of it goes while the app is used as ever.
  if (tokenAlong) await guard(sendAlong(tokenAlong));
  await adoptFamily(result, { keepsChild: true, tokenAlong });
  return result;
}

/** The family's data stays on the phone; the next sign-in decides about it. */
export async function logout(): Promise<void> {
  const token = await getToken();
  await setToken(null);
  if (token) endSession(token);
}

/**
 * iOS leaves an app that was deleted its sign-in. An earlier version's comes without the service's
 * address, for which only the sign-in page asks.
 */
export async function logoutWithoutService(): Promise<void> {
  if (!(await getServerUrl()) && (await getToken())) await setToken(null);
}

const isDeactivated = (failure: unknown) =>
  failure instanceof ApiError && failure.code === 'account_deactivated';

/**
 * Without an answer the account may be gone all the same; then nothing else is answered either. By the
 * token from before: a sync that has heard of it first has signed out.
 */
async function findLostEnd(failure: unknown, token: string | null): Promise<number> {
  const asking = { auth: false, token: token ?? undefined, timeoutMs: 15_000 };
  const next = isDeactivated(failure)
    ? failure
    : await request('/me', asking).catch((error) => error);
  if (isDeactivated(next)) return 0;
  throw failure;
}

/** Answers how many devices were signed out with it. */
export async function deactivateAccount(): Promise<number> {
  const [userId, token] = await Promise.all([getMyUserId(), getToken()]);
  const revoked = await post<{ revoked_sessions?: number } | null>(
    '/me/deactivate',
    undefined,
    20_000,
  )
    // The phone forgets everything then: a hotspot's empty answer must not do that.
    .then((answer) => answer?.revoked_sessions ?? Promise.reject(connectionLost()))
    .catch((failure) => findLostEnd(failure, token));
  await forgetAccount(userId);
  return revoked;
}

/**
 * Asks who the user is, and keeps what the service says about them and their family. A sync that was
 * refused asks, too; if another one followed from that, they would never end.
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
  // Who waits to be let in is told of nothing, which doesn't mean that the family has nothing.
  if (mine?.membership_status !== 'pending') {
    await setFamilyOverview(me.overview).catch(() => undefined);
  }
  if (!mine) return;
  await setCachedPerms(mine.role === 'member' ? mine.perms : {});
  const status = mine.membership_status === 'pending' ? 'pending' : 'active';
  if (status === 'active' && (await getMyAccess()).pending) {
    // Until the sync has brought the family's books, the wait goes on: the shelf would look empty.
    if (maySync) bringChanges.call(Infinity).catch(() => undefined);
  } else {
    await setCachedMembership(status);
  }
}
