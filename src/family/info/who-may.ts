import { type FamilyMember } from '@/api/wire/family';
import { type UiStrings } from '@/strings';

import { type FamilyInfo } from './use-family-info';

/** What the viewer has to decide about: people who want to come in, and another family's merge. */
export function toDecide({ me, iAmManager, view, family }: FamilyInfo) {
  const merge = family?.merge;
  return {
    waiting: iAmManager
      ? (view?.members ?? []).filter(
          ({ id, membership_status }) => membership_status === 'pending' && id !== me?.id,
        )
      : [],
    incomingMerge: me?.role === 'owner' && merge?.direction === 'incoming' ? merge : null,
  };
}

interface Access {
  pending: boolean;
  perms: { invite: boolean };
}

/** What the viewer sees and may do on the family's sheet. */
export function familyRights(info: FamilyInfo, { pending, perms }: Access) {
  const { me, family, families, maxFamilies } = info;
  const members = info.view?.members ?? [];
  const isOwner = me?.role === 'owner';
  const merge = family?.merge ?? null;
  return {
    ...toDecide(info),
    canInvite: !!me && !pending && perms.invite,
    isOwner,
    shown: members.filter(
      ({ id, membership_status }) => membership_status === 'active' || id === me?.id,
    ),
    atLimit: families.length >= maxFamilies,
    outgoingMerge: merge?.direction === 'outgoing' ? merge : null,
    canStartMerge: isOwner && !!family && !merge,
  };
}

type Texts = Pick<UiStrings, 'familyPage'>;

/** The title of an owner or admin; empty for a plain member. */
export function roleTitle({ role }: Pick<FamilyMember, 'role'>, { familyPage: t }: Texts): string {
  if (role === 'owner') return t.roleOwner;
  return role === 'admin' ? t.roleAdmin : '';
}
