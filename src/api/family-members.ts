/*
 * Reads the family from the key-value store and works out by which name a reading or note is
 * signed. Reading the members also refreshes the set of children's accounts in memory, which the
 * signing functions consult without waiting for the store. So that set has to be filled, by such a
 * read or by `setChildAccountIds`, before a child's logs are told apart from the others.
 */
import { parseJson } from '@/lib/json';
import { kvGet } from '@/store/kv';

import {
  type ChildAccount,
  type FamilyMember,
  type FamilyMembership,
  type FamilyRole,
} from './wire/family';

export type { FamilyMember } from './wire/family';

export const MEMBERS = 'family_members';
export const CHILD_ACCOUNTS = 'family_child_accounts';
export const FAMILY_NAME = 'family_name';
export const MY_FAMILIES = 'my_families';

const readList = async <T>(key: string): Promise<T[] | null> => {
  // Anything but an array counts as nothing stored. The entries themselves aren't checked against
  // `T`.
  const list = parseJson(await kvGet(key));
  return Array.isArray(list) ? list : null;
};

/** The users behind the children's own devices. */
let childAccounts = new Set<string>();

/**
 * False for a missing id, and for everybody as long as the set hasn't been filled.
 */
export const isChildAccount = (userId: string | null | undefined): boolean =>
  !!userId && childAccounts.has(userId);
export const childAccountIdList = (): string[] => [...childAccounts];
export const setChildAccountIds = (ids: string[]): void => void (childAccounts = new Set(ids));

/** The members as the service last named them. Also notes which accounts are children's. */
export async function getCachedMembers(): Promise<FamilyMember[]> {
  const [accounts, members] = await Promise.all([
    readList<{ id?: string } | null>(CHILD_ACCOUNTS),
    readList<FamilyMember>(MEMBERS),
  ]);
  // Without a stored list the set stays as it is, while a stored empty list clears it. Entries
  // without an id are dropped.
  if (accounts) setChildAccountIds(accounts.flatMap((account) => account?.id || []));
  return members ?? [];
}

export const getMyUserId = async (): Promise<string | null> => (await kvGet('user_id')) || null;

export async function getMyMember(): Promise<FamilyMember | null> {
  const [userId, members] = await Promise.all([getMyUserId(), getCachedMembers()]);
  return members.find(({ id }) => id === userId) ?? null;
}

/**
 * Falls back to `member` if the user or their entry isn't known, so an unknown user isn't taken
 * for an owner.
 */
export const getMyRole = async (): Promise<FamilyRole> => (await getMyMember())?.role ?? 'member';

export interface FamilyView {
  userId: string | null;
  name: string | null;
  members: FamilyMember[];
  childAccounts: ChildAccount[];
  families: FamilyMembership[];
}

export async function getCachedFamilyView(): Promise<FamilyView> {
  // The child accounts are read here for the view, and once more within `getCachedMembers`, which
  // takes only their ids into memory.
  const [userId, name, members, childAccounts, families] = await Promise.all([
    getMyUserId(),
    kvGet(FAMILY_NAME),
    getCachedMembers(),
    readList<ChildAccount>(CHILD_ACCOUNTS),
    readList<FamilyMembership>(MY_FAMILIES),
  ]);
  return { userId, name, members, childAccounts: childAccounts ?? [], families: families ?? [] };
}

type Named = Pick<FamilyMember, 'relation' | 'display_name'>;

/** How a member's readings are signed. */
export const memberSignature = (member: Named | null | undefined): string | null =>
  member?.relation || member?.display_name || null;

/** Whether a typed name is the member's own, or empty. */
export function isOwnSignature(member: Named | null | undefined, name: string | null): boolean {
  // Without a member there is nobody whose name it could be, so even an empty name gives false.
  if (!member) return false;
  const typed = name?.trim();
  return (
    !typed || [member.relation, member.display_name].some((own) => (own ?? '').trim() === typed)
  );
}

interface Signed {
  user_id: string | null;
  user_name: string | null;
}

/** Who wrote a log: the member, as they are called today, or a name that was typed instead. */
export function signerLabel(log: Signed, members: FamilyMember[]): string | null {
  if (isChildAccount(log.user_id)) return null;
  const member = members.find(({ id }) => id === log.user_id);
  // A name that is the member's own is dropped in favour of the current signature. It is compared
  // with today's names: a log signed "Mom" keeps "Mom" once the member is called "Mama", unless
  // the display name is "Mom". For an unknown user the typed name is left, or null.
  const typed = isOwnSignature(member, log.user_name) ? null : log.user_name?.trim();
  return typed || memberSignature(member);
}

/** Who read with the child. */
export const companionLabel = (
  log: Signed & { mode?: string | null },
  members: FamilyMember[],
): string | null => (log.mode === 'solo' ? null : signerLabel(log, members));
