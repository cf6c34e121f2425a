import { type FamilyInvite, type FamilyMerge } from '@/api/wire/family';
import { ask } from '@/platform/dialog';
import { currentStrings } from '@/strings';

import { absorbedSide, keptName } from '../merge/merge-sides';

/** Tells something that only has to be read. */
export const tell = (title: string, text?: string) =>
  ask({ title, text, buttons: [{ label: currentStrings().common.ok, answer: 'ok' }] });

interface Sure {
  title: string;
  text: string;
  yes: string;
  /** Something is lost by it. */
  harmful?: boolean;
}

export async function isSure({ title, text, yes, harmful = true }: Sure): Promise<boolean> {
  const { common } = currentStrings();
  const answer = await ask({
    title,
    text,
    buttons: [
      { label: common.cancel, answer: 'no', kind: 'cancel' },
      { label: yes, answer: 'yes', ...(harmful && { kind: 'destructive' }) },
    ],
  });
  return answer === 'yes';
}

export const wantsToDecline = ({ family_name }: FamilyInvite) => {
  const { familyPage: t } = currentStrings();
  return isSure({
    title: t.inviteDeclineAsk(family_name),
    text: t.inviteDeclineBody,
    yes: t.inviteDecline,
  });
};

export const wantsToMerge = (merge: FamilyMerge, staysHere: boolean) => {
  const { familyPage: t } = currentStrings();
  const after = staysHere ? t.mergeConfirmOtherRelogin : t.mergeConfirmIRelogin;
  return isSure({
    title: t.mergeConfirmTitle,
    text: `${t.mergeConfirmBody(keptName(merge), absorbedSide(merge))}\n\n${after}`,
    yes: t.mergeAccept,
    harmful: false,
  });
};
