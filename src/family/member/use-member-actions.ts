import { isDefinitiveMiss } from '@/api/errors';
import {
  approveMember,
  removeMember,
  setMemberAdmin,
  setRelation,
  transferOwner,
  updateMemberPerms,
} from '@/api/family';
import { type FamilyMember, type FamilyRecord, type MemberPerm } from '@/api/wire/family';
import { notify } from '@/capsule';
import { isSure } from '@/ui/questions';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { memberName } from '../info/member-name';
import { type FamilyInfo } from '../info/use-family-info';
import { useTellFailure } from '../info/use-tell-failure';
import { withPerm } from './member-rules';

/** What can be done with a member. Each function shows its own failure. */
export function useMemberActions(info: FamilyInfo, member: FamilyMember | null, leave: () => void) {
  const { familyPage: t } = useStrings();
  const toast = useToast();
  const fail = useTellFailure(info);
  const { reload } = info;
  const id = member?.id ?? '';
  const name = member ? memberName(member) : '';
  const family = info.view?.name || null;
  const route = `/member/${id}`;

  const changed =
    (part: (member: FamilyMember) => Partial<FamilyMember>) => (of: FamilyRecord) => ({
      ...of,
      members: of.members.map((one) => (one.id === id ? { ...one, ...part(one) } : one)),
    });
  const told = <T>(act: () => Promise<T>) => act().catch(fail);

  return {
    saveRelation: (relation: string) =>
      told(async () => {
        if (!member) return;
        await info.choose(
          changed(() => ({ relation })),
          () => setRelation(relation, id === info.userId ? null : id),
        );
        const detail = t.relationSavedDetail(name, family ?? '');
        notify(t.relationSavedToast(relation), { detail, tone: 'success', route });
      }),

    savePerm: (perm: MemberPerm, on: boolean) =>
      told(async () => {
        const to = (value: boolean) =>
          changed(({ perms }) => ({ perms: withPerm(perms, perm, value) }));
        const answer = await info.choose(to(on), () => updateMemberPerms(id, { [perm]: on }));
        // If somebody has taken away the right to log meanwhile, the service leaves the right to
        // plan off. So the switch shows what the service has answered.
        if (answer) info.patch(to(answer[perm]));
      }),

    /**
     * True if it went well. After a failure, the chosen relation stays, and the user can try again.
     */
    approve: (relation: string | null) =>
      told(async () => {
        if (!member) return false;
        await approveMember(id);
        if (relation !== null && relation !== member.relation) await setRelation(relation, id);
        await reload();
        toast.show(t.approvedToast, 'success');
        return true;
      }),

    setAdmin: (promote: boolean) =>
      told(async () => {
        const question = promote
          ? { title: t.promoteAsk(name), text: t.promoteBody, label: t.promoteConfirm }
          : { title: t.demoteAsk(name), text: t.demoteBody, label: t.demoteConfirm };
        if (!(await isSure(question))) return;
        await setMemberAdmin(id, promote);
        await reload();
        const said = promote ? t.promotedToast : t.demotedToast;
        notify(said(name), { detail: family, tone: 'success', route });
      }),

    transfer: () =>
      told(async () => {
        const question = { title: t.transferAsk(name), text: t.transferBody };
        if (!(await isSure({ ...question, label: t.transferConfirm }))) return;
        await transferOwner(id);
        await reload();
        const detail = t.transferredDetail;
        notify(t.transferredToast(name), { detail, tone: 'success', route: '/family' });
      }),

    remove: () =>
      told(async () => {
        const hasDevice = info.view?.child_accounts.some((account) => account.has_device);
        const text = hasDevice ? `${t.removeBody}\n\n${t.removeBodyDevice}` : t.removeBody;
        const question = { title: t.removeAsk(name), text, label: t.removeConfirm };
        if (!(await isSure({ ...question, kind: 'destructive' }))) return;
        // The member may be gone already: somebody else has removed them, or only the answer to an
        // earlier request was lost.
        await removeMember(id)
          .catch((error) => {
            if (!isDefinitiveMiss(error)) throw error;
          })
          // Removing an active member also ends the family's invite code. The phone forgets the
          // code, even if the answer was lost, and asks for it when it is needed again.
          .finally(() => info.patch((of) => ({ ...of, invite_code: '' })));
        const detail = t.removeFootnote;
        notify(t.removedToast(name), { detail, tone: 'success', route: '/family' });
        leave();
      }),
  };
}
