import { type FamilyMember, type MemberPerm, type MemberPerms } from '@/api/wire/family';
import { parseDay } from '@/lib/day';

export const PERMS: MemberPerm[] = ['log', 'inventory', 'plan', 'invite'];

interface Viewer {
  me: FamilyMember;
  isManager: boolean;
}

/** What the viewer may do with a member. */
export function memberRights(member: FamilyMember, { me, isManager }: Viewer) {
  const isSelf = member.id === me.id;
  const isOwner = me.role === 'owner';
  const isPending = member.membership_status === 'pending';
  const isPlain = member.role === 'member';
  const canManage = isManager && !isSelf && !member.is_owner && (isOwner || isPlain);
  return {
    isSelf,
    isPending,
    isApproving: isPending && !isSelf && isManager,
    canSetRelation: isManager || (isSelf && !member.relation),
    canSetPerms: isManager && !isSelf && isPlain,
    canRemove: canManage,
    canRaise: canManage && isOwner && !isPending,
  };
}

/** A member who may no longer log readings may no longer edit the plan either. */
export const withPerm = (perms: MemberPerms, perm: MemberPerm, on: boolean): MemberPerms => ({
  ...perms,
  [perm]: on,
  ...(perm === 'log' && !on && { plan: false }),
});

/** The month and year of a time, as a family would say it; empty if the time can't be read. */
export function joinedMonth(time: string, lang: string): string {
  const date = parseDay(time);
  if (Number.isNaN(date.getTime())) return '';
  return lang === 'zh'
    ? `${date.getFullYear()}年${date.getMonth() + 1}月`
    : date.toLocaleDateString('en-US', { month: 'short', year: 'numeric' });
}
