import { get, path, post } from './request';
import {
  type ChildDeviceList,
  type ChildDevicePerm,
  type ChildPairCode,
  type MemberPerms,
} from './wire/family';

export type * from './wire/family';

/**
 * The timeout for choices such as a permission. It is short, since the user's next choice is only
 * sent once this one is answered.
 */
const CHOICE_MS = 15_000;

export const declineFamilyInvite = (inviteId: string) =>
  post(path`/family/invites/${inviteId}/decline`, {});

/**
 * Sets what the family calls a member, such as "Grandma"; without a `memberId`, what it calls the
 * user.
 */
export const setRelation = (relation: string, memberId: string | null = null) =>
  post('/family/relation', { relation, member_id: memberId }, CHOICE_MS);

export async function updateMemberPerms(
  memberId: string,
  perms: Partial<MemberPerms>,
): Promise<MemberPerms | null> {
  const answer = await post<{ perms?: MemberPerms } | null>(
    path`/family/members/${memberId}/perms`,
    perms,
    CHOICE_MS,
  );
  return answer?.perms ?? null;
}

export const approveMember = (memberId: string) =>
  post(path`/family/members/${memberId}/approve`, {});

export const removeMember = (memberId: string) =>
  post(path`/family/members/${memberId}/remove`, {});

export const setMemberAdmin = (memberId: string, admin: boolean) =>
  post(
    admin ? path`/family/members/${memberId}/promote` : path`/family/members/${memberId}/demote`,
    {},
  );

export const transferOwner = (memberId: string) =>
  post('/family/transfer-owner', { member_id: memberId });

export const setRequireApproval = (on: boolean) =>
  post('/family/approval', { require_approval: on }, CHOICE_MS);

export const renameFamily = (name: string) => post('/family/name', { name });

/**
 * Asks another family to merge with this one. `primarySide` is the family that stays; the other one
 * becomes part of it.
 */
export const requestMerge = (inviteCode: string, primarySide: 'mine' | 'theirs') =>
  post('/family/merge/request', { invite_code: inviteCode, primary_side: primarySide });

export const respondMerge = (mergeId: string, action: 'accept' | 'decline' | 'cancel') =>
  post(path`/family/merge/${mergeId}/${action}`, {});

/** A code that makes another device a child's own. */
export const createChildPairCode = (childId: string) =>
  post<ChildPairCode>(path`/family/children/${childId}/pair`);

export async function listChildDevices(childId: string): Promise<ChildDeviceList> {
  const answer = await get<Partial<ChildDeviceList> | null>(
    path`/family/children/${childId}/devices`,
  );
  const { devices = [], consent = null, perms = null } = answer ?? {};
  return { devices, consent, perms };
}

export const setChildDevicePerm = (childId: string, perm: ChildDevicePerm, allowed: boolean) =>
  post(path`/family/children/${childId}/perms`, { perm, allowed }, CHOICE_MS);

/** Notes that a parent agrees to the child having a device of its own, and to which terms. */
export const agreeChildDeviceConsent = (childId: string, version: string) =>
  post(path`/family/children/${childId}/consent`, { version });

export const revokeChildDevice = (childId: string, deviceId: string) =>
  post(path`/family/children/${childId}/devices/${deviceId}/revoke`);

export const submitChildProfileConsent = (version: string) =>
  post('/family/child-profile-consent', { version });
