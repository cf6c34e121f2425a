import { errorText, isDefinitiveMiss } from '@/api/errors';
import {
  approveMember,
  removeMember,
  setMemberAdmin,
  setRelation,
  transferOwner,
  updateMemberPerms,
} from '@/api/family';
import { type FamilyMember, type MemberPerm } from '@/api/wire/family';
import { notify } from '@/capsule';
import { isSure } from '@/ui/questions';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { memberName } from '../info/member-name';
import { type FamilyInfo } from '../info/use-family-info';
import { takeBackPerm, withPerm } from './member-rules';

/** What managers do with a member; each tells its own failure. */
export function useMemberActions(info: FamilyInfo, member: FamilyMember | null, leave: () => void) {
  const { familyPage: t } = useStrings();
  const toast = useToast();
  const { reload } = info;
  const id = member?.id ?? '';
  const name = member ? memberName(member) : '';
  const family = info.view?.name || null;
  const route = `/member/${id}`;

  /** What failed may have been done all the same, or by somebody else: the service tells. */
  const fail = (error: unknown) => {
    toast.show(errorText(error), 'error');
    return reload();
  };
  const change = (part: (member: FamilyMember) => Partial<FamilyMember>) =>
    info.patch((record) => ({
      ...record,
      members: record.members.map((one) => (one.id === id ? { ...one, ...part(one) } : one)),
    }));
  const told = <T>(act: () => Promise<T>) => act().catch(fail);

  return {
    async saveRelation(relation: string): Promise<void> {
      if (!member) return;
      const before = member.relation;
      change(() => ({ relation }));
      try {
        await setRelation(relation, id === info.userId ? null : id);
        const detail = t.relationSavedDetail(name, family ?? '');
        notify(t.relationSavedToast(relation), { detail, tone: 'success', route });
      } catch (error) {
        change(() => ({ relation: before }));
        await fail(error);
      }
    },

    async savePerm(perm: MemberPerm, on: boolean): Promise<void> {
      if (!member) return;
      const before = member.perms;
      change(({ perms }) => ({ perms: withPerm(perms, perm, on) }));
      try {
        const answer = await updateMemberPerms(id, { [perm]: on });
        // Another switch may have been moved since: its own answer tells about that one.
        if (answer) change(({ perms }) => ({ perms: withPerm(perms, perm, answer[perm]) }));
      } catch (error) {
        change(({ perms }) => ({ perms: takeBackPerm(perms, before, perm, on) }));
        await fail(error);
      }
    },

    /** Whether it went well: what failed can be tried again as it was chosen. */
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
        const question = { title: t.removeAsk(name), text: t.removeBody, label: t.removeConfirm };
        if (!(await isSure({ ...question, kind: 'destructive' }))) return;
        // Somebody else, or a request without an answer, may have done it already.
        await removeMember(id).catch((error) => {
          if (!isDefinitiveMiss(error)) throw error;
        });
        const detail = t.removeFootnote;
        notify(t.removedToast(name), { detail, tone: 'success', route: '/family' });
        leave();
      }),
  };
}
