/*
 * Derives from the family info and the viewer's access which members, merges and actions the sheet
 * offers. It only computes and stores nothing, so it can run on every render.
 */
import { type FamilyMember } from '@/api/wire/family';
import { type UiStrings } from '@/strings';

import { type FamilyInfo } from '../info/use-family-info';

interface Access {
  pending: boolean;
  perms: { invite: boolean };
}

/** What the viewer sees and may do on the family's sheet. */
export function familyRights(info: FamilyInfo, { pending, perms }: Access) {
  const { me, iAmManager, family, families, maxFamilies } = info;
  // Without a view both lists are empty. A pending viewer is found in shown, never in waiting, and
  // other pending members are seen by managers only.
  const members = info.view?.members ?? [];
  const isOwner = me?.role === 'owner';
  // Members see an outgoing merge, but only the owner an incoming one. A merge in either direction
  // keeps a new one from being started.
  const merge = family?.merge ?? null;
  return {
    canInvite: !!me && !pending && perms.invite,
    isOwner,
    /** They want to come in, and this viewer decides about it. */
    waiting: iAmManager
      ? members.filter(
          ({ id, membership_status }) => membership_status === 'pending' && id !== me?.id,
        )
      : [],
    shown: members.filter(
      ({ id, membership_status }) => membership_status === 'active' || id === me?.id,
    ),
    atLimit: families.length >= maxFamilies,
    incomingMerge: isOwner && merge?.direction === 'incoming' ? merge : null,
    outgoingMerge: merge?.direction === 'outgoing' ? merge : null,
    canStartMerge: isOwner && !!family && !merge,
  };
}

export type FamilyRights = ReturnType<typeof familyRights>;

type Texts = Pick<UiStrings, 'familyPage'>;

/** Empty for a plain member. */
export function roleTitle({ role }: Pick<FamilyMember, 'role'>, { familyPage: t }: Texts): string {
  if (role === 'owner') return t.roleOwner;
  return role === 'admin' ? t.roleAdmin : '';
}
