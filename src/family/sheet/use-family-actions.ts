/*
 * Turns the taps on the family's sheet into requests, and their results into toasts, notices and
 * fresh data. Actions that take the phone to another family, or out of one, run inside
 * changeFamily, which may refuse while changes are unsent. After a change the info is reloaded, so
 * that the sheet shows what the service has. Failures end in fail, for most actions by way of
 * told.
 */
import { declineFamilyInvite, renameFamily, respondMerge, setRequireApproval } from '@/api/family';
import {
  acceptFamilyInvite,
  createFamily,
  joinFamilyByCode,
  leaveFamily,
  logout,
  switchFamily,
} from '@/api/session';
import { type FamilyInvite, type FamilyMembership } from '@/api/wire/family';
import { notify } from '@/capsule';
import { sync } from '@/sync';
import { isSure, tell } from '@/ui/questions';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { type FamilyInfo } from '../info/use-family-info';
import { useTellFailure } from '../info/use-tell-failure';
import { noteJoinedBy } from '../invite/joined-by';
import { changeFamily } from './change-family';
import { wantsToDecline, wantsToMerge } from './questions';

const ROUTE = '/family';

interface Ways {
  /** Leads to the page on which a new member says who they are to the children. */
  toRelation: () => void;
}

/** What can be done on the family's sheet. Each function shows its own failure. */
export function useFamilyActions(info: FamilyInfo, { toRelation }: Ways) {
  const { familyPage: t } = useStrings();
  const toast = useToast();
  const fail = useTellFailure(info);
  const { view, family, reload, patch, choose } = info;

  // The first reload is awaited and shows the new family soon. The sync runs on unawaited and is
  // followed by a second reload. Its failure is dropped, because the change of family itself has
  // succeeded by then.
  const afterFamilyChange = async () => {
    await reload();
    sync()
      .then(reload)
      .catch(() => undefined);
  };
  const told = (act: () => Promise<unknown>) => act().catch(fail);
  const arrived = async (name: string) => {
    toast.show(t.switchedToast(name), 'success');
    await afterFamilyChange();
  };

  // merge is taken before the reload, so the other family's name is still at hand for the notice
  // when the merge is gone from the record.
  const answerMerge = async (action: 'decline' | 'cancel') => {
    const merge = family?.merge;
    if (!merge) return;
    await respondMerge(merge.id, action);
    await reload();
    const said = action === 'decline' ? t.mergeDeclinedToast : t.mergeCancelledToast;
    const detail = family.name || null;
    notify(said(merge.theirs.name), { detail, tone: 'success', route: ROUTE });
  };

  return {
    accept: (invite: FamilyInvite, atLimit: boolean) =>
      told(async () => {
        // At the limit nothing is sent, and the invitation stays in the list.
        if (atLimit) return tell(t.incomingInviteFull(info.maxFamilies));
        return changeFamily(invite.id, async () => {
          const joined = await acceptFamilyInvite(invite.id);
          // Comes after the request, so an invitation that could not be accepted remains.
          info.dropInvite(invite.id);
          if (joined.joined_family) toRelation();
          else await arrived(joined.name || invite.family_name);
        });
      }),

    decline: (invite: FamilyInvite) =>
      told(async () => {
        if (!(await wantsToDecline(invite))) return;
        await declineFamilyInvite(invite.id);
        info.dropInvite(invite.id);
        toast.show(t.inviteDeclined, 'success');
      }),

    switchTo: ({ family_id, name }: FamilyMembership) =>
      told(() =>
        changeFamily(family_id, async () => {
          await switchFamily(family_id);
          await arrived(name);
        }),
      ),

    create: (name: string) =>
      told(() =>
        changeFamily('create', async () => {
          // Prefers the name that the service gave back, which may differ from the typed one.
          const created = await createFamily(name);
          await arrived(created.name || name.trim());
        }),
      ),

    /**
     * False if nothing was tried, for example because the user would rather stay. The sheet with
     * the code then stays open.
     */
    async join(code: string): Promise<boolean> {
      try {
        return await changeFamily('join', async () => {
          const joined = await joinFamilyByCode(code);
          await noteJoinedBy(code);
          // Not awaited, so that join can answer and its sheet close before the reload is done. A
          // late failure therefore can't reach the catch below and goes through told.
          if (joined.joined_family) toRelation();
          else void told(() => arrived(joined.name ?? ''));
        });
      } catch (error) {
        // Something was tried, so the result is true even though it failed.
        void fail(error);
        return true;
      }
    },

    leave: () =>
      told(async () => {
        // An owner can't leave. With more than one active member the text is about handing the
        // family over, otherwise about being alone.
        if (info.me?.role === 'owner') {
          const heirs = info.activeMembers.length > 1;
          return tell(t.leaveOwnerTitle, heirs ? t.leaveOwnerTransfer : t.leaveOwnerAlone);
        }
        const name = view?.name ?? '';
        const question = { title: t.leaveAsk(name), text: t.leaveBody, label: t.leaveConfirm };
        if (!(await isSure({ ...question, kind: 'destructive' }))) return;
        return changeFamily('leave', async () => {
          await leaveFamily();
          notify(t.leftToast(name), { detail: t.leftDetail, tone: 'success', route: ROUTE });
          await afterFamilyChange();
        });
      }),

    async setApproval(on: boolean) {
      // Without a family there is no record to change. choose gets both the new record and the
      // request that stores it.
      if (!family) return;
      await told(() =>
        choose(
          (before) => ({ ...before, require_approval: on }),
          () => setRequireApproval(on),
        ),
      );
    },

    rename: (text: string, before: string) =>
      told(async () => {
        const name = text.trim();
        const old = view?.name;
        // Skips a blank name, a family not loaded yet, and a name that is no news. before counts
        // too: if the editor opened with Home and somebody else has since chosen Nest, an
        // untouched Home must not undo that.
        if (!name || !old || [old, before].includes(name)) return;
        await renameFamily(name);
        patch((before) => ({ ...before, name }));
        // Also stores the new name on the phone. Otherwise the next sync would announce it to the
        // user who has just chosen it.
        await reload();
        notify(t.renamedToast(name), {
          detail: t.renamedDetail(old),
          tone: 'success',
          route: ROUTE,
        });
      }),

    // Declining asks nothing first, unlike cancelling.
    declineMerge: () => told(() => answerMerge('decline')),

    cancelMerge: () =>
      told(async () => {
        const question = { title: t.mergeCancelAsk, text: t.mergeCancelBody };
        if (await isSure({ ...question, label: t.mergeCancel, kind: 'destructive' }))
          await answerMerge('cancel');
      }),

    acceptMerge: () =>
      told(async () => {
        const merge = family?.merge;
        if (!merge) return;
        // The primary family is the one that survives.
        const staysHere = merge.primary_family_id === family.id;
        if (!(await wantsToMerge(merge, staysHere))) return;
        // The phone keeps its family here, so changeFamily isn't needed.
        if (staysHere) {
          await respondMerge(merge.id, 'accept');
          toast.show(t.mergeDone, 'success');
          return afterFamilyChange();
        }
        // This family ends with the merge, and the phone signs out. Unsent changes have to be sent
        // before that.
        return changeFamily('merge', async () => {
          // If this fails, logout isn't reached.
          await respondMerge(merge.id, 'accept');
          toast.show(t.mergeDoneRelogin);
          await logout();
        });
      }),
  };
}
