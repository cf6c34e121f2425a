/*
 * Builds the questions asked before an invitation is declined or a merge accepted. They read the
 * strings at each call, so they work outside of components.
 */
import { type FamilyInvite, type FamilyMerge } from '@/api/wire/family';
import { currentStrings } from '@/strings';
import { isSure } from '@/ui/questions';

import { absorbedSide, keptName } from '../merge/merge-sides';

export const wantsToDecline = ({ family_name }: FamilyInvite) => {
  const { familyPage: t } = currentStrings();
  return isSure({
    title: t.inviteDeclineAsk(family_name),
    text: t.inviteDeclineBody,
    label: t.inviteDecline,
    kind: 'destructive',
  });
};

export const wantsToMerge = (merge: FamilyMerge, staysHere: boolean) => {
  const { familyPage: t } = currentStrings();
  // If this family stays, the others have to sign in again, otherwise this user does.
  const after = staysHere ? t.mergeConfirmOtherRelogin : t.mergeConfirmIRelogin;
  return isSure({
    title: t.mergeConfirmTitle,
    text: `${t.mergeConfirmBody(keptName(merge), absorbedSide(merge))}\n\n${after}`,
    label: t.mergeAccept,
  });
};
