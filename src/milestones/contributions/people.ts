/*
 * Collects the family's members, its children and this user's id, and turns the ids on a
 * contribution into a name and a photo. loadPeople reads the three in parallel; giverOf and
 * ownNickname look things up in its result. Both accept partial data, so they also work before
 * loading has ended.
 */
import {
  type FamilyMember,
  getCachedMembers,
  getMyUserId,
  signerLabel,
} from '@/api/family-members';
import { type ContributionsPage } from '@/api/wire/contributions';
import { type Child, listChildren } from '@/store/children';
import { type UiStrings } from '@/strings';

/** Who the family is, as far as this phone knows. */
export interface People {
  members: FamilyMember[];
  children: readonly Child[];
  userId: string | null;
}

export async function loadPeople(): Promise<People> {
  const [members, children, userId] = await Promise.all([
    getCachedMembers(),
    listChildren(),
    getMyUserId(),
  ]);
  return { members, children, userId };
}

type Giver = ContributionsPage['family']['members'][number];

export function giverOf(
  { contrib: t }: UiStrings,
  { members = [], children = [], userId = null }: Partial<People>,
  { user_id, child_id }: Giver,
): { name: string; photo: string | null } {
  // The child goes first: if both ids match somebody, the child's name and photo win over the
  // parent's.
  const child = children.find(({ id }) => id === child_id);
  if (child) return { name: child.name, photo: child.avatar_url };
  const member = members.find(({ id }) => id === user_id);
  if (!member) return { name: t.aParent, photo: null };
  // An empty label falls back to the same general word as an unknown member.
  const name =
    user_id === userId ? t.you : signerLabel({ user_id, user_name: null }, members) || t.aParent;
  return { name, photo: member.avatar_url ?? null };
}

/** The name that other families see. */
export const ownNickname = ({ members = [], userId }: Partial<People>): string =>
  members.find(({ id }) => id === userId)?.display_name?.trim() ?? '';
