import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';

import { getCachedFamilyView, type FamilyView } from '@/api/family-members';
import { keptMe } from '@/api/kept-me';
import { scopeTurn } from '@/api/scope';
import { fetchMe } from '@/api/session';
import {
  type FamilyInvite,
  type FamilyMember,
  type FamilyMembership,
  type FamilyRecord,
  type MeRecord,
} from '@/api/wire/family';
import { useAnswered } from '@/lib/answered';
import { currentScopeEpoch, scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { useHandler } from '@/lib/use-handler';
import { onAppActive } from '@/platform/app-state';

const MAX_FAMILIES = 3;

export interface FamilyInfo {
  /** The service hasn't answered, and the phone hasn't looked yet at what it remembers. */
  loading: boolean;
  /** The service is being asked. */
  fetching: boolean;
  /** The service has answered since the last change of family. */
  live: boolean;
  family: FamilyRecord | null;
  /**
   * The family as the service describes it, or until then as the phone remembers it: without invite
   * code, approval and merge.
   */
  view: FamilyRecord | null;
  userId: string;
  email: string;
  phone: string;
  families: FamilyMembership[];
  maxFamilies: number;
  invites: FamilyInvite[];
  me: FamilyMember | null;
  iAmManager: boolean;
  activeMembers: FamilyMember[];
  dropInvite: (id: string) => void;
  reload: () => Promise<void>;
  /**
   * Shows a change that the service has made already, unless the phone is in another family by now.
   */
  patch: (change: FamilyChange) => void;
  /** Shows a choice at once and saves it. If the service refuses it, the choice is taken back. */
  choose: <A>(change: FamilyChange, save: () => Promise<A>) => Promise<A>;
}

type FamilyChange = (family: FamilyRecord) => FamilyRecord;

const inRecord = (change: FamilyChange) => (me: MeRecord) => ({
  ...me,
  family: change(me.family),
});

const rememberedMe = ({
  userId,
  name,
  members,
  childAccounts,
  families,
}: FamilyView): MeRecord | null =>
  name && members.length > 0
    ? {
        user_id: userId ?? '',
        email: '',
        phone: null,
        name_public: false,
        family: {
          id: '',
          name,
          invite_code: '',
          require_approval: false,
          members,
          merge: null,
          child_accounts: childAccounts,
        },
        families,
        max_families: MAX_FAMILIES,
        overview: { children: 0, shelf: 0, logs: 0 },
        invites: [],
      }
    : null;

const warn = (error: unknown) => console.warn('[family]', error);

/** The family as every family screen shows it: at once what is known, then what the service says. */
export function useFamilyInfo(): FamilyInfo {
  /** What the phone remembers of the family; `undefined` until it has looked. */
  const [remembered, remember] = useState<MeRecord | null>();
  const [fetching, setFetching] = useState(true);
  const heard = useAnswered(keptMe);
  const known = useAnswered(keptMe, remembered);
  const drawnIn = useSignal(scopeEpoch);
  const started = useRef(0);
  const seenEpoch = useRef(-1);

  async function reload(): Promise<void> {
    const mine = ++started.current;
    const epoch = currentScopeEpoch();
    if (seenEpoch.current !== epoch && seenEpoch.current >= 0) remember(null);
    seenEpoch.current = epoch;
    const view = await getCachedFamilyView();
    const isCurrent = () => epoch === currentScopeEpoch();
    remember(isCurrent() ? rememberedMe(view) : null);
    setFetching(true);
    await fetchMe().catch(() => undefined);
    if (mine !== started.current) return;
    setFetching(false);
    if (!isCurrent()) reload().catch(warn);
  }
  const look = useHandler(() => void reload().catch(warn));
  useFocusEffect(
    useCallback(() => {
      look();
      // Others may have changed the family while the app lay in the background with this page open.
      return onAppActive((inFront) => inFront && look());
    }, [look]),
  );

  // Pages that lie below another one have to load again, too, or they would go on showing the
  // former family.
  useEffect(() => {
    if (seenEpoch.current < 0 || seenEpoch.current === drawnIn) return;
    void scopeTurn(async () => {
      if (seenEpoch.current !== currentScopeEpoch()) look();
    });
  }, [drawnIn, look]);

  const view = known?.family ?? null;
  const me = view?.members.find(({ id }) => id === known?.user_id) ?? null;
  return {
    loading: !heard && remembered === undefined,
    fetching,
    live: !!heard,
    family: heard?.family ?? null,
    view,
    userId: known?.user_id ?? '',
    email: known?.email ?? '',
    phone: known?.phone ?? '',
    families: known?.families ?? [],
    maxFamilies: known?.max_families ?? MAX_FAMILIES,
    invites: known?.invites ?? [],
    me,
    iAmManager: !!me && me.role !== 'member',
    activeMembers: view?.members.filter((one) => one.membership_status === 'active') ?? [],
    reload,
    dropInvite: (id) =>
      keptMe.patch((record) => ({
        ...record,
        invites: (record.invites ?? []).filter((invite) => invite.id !== id),
      })),
    patch(change) {
      if (drawnIn === currentScopeEpoch()) keptMe.patch(inRecord(change));
    },
    choose: (change, save) => keptMe.choose(inRecord(change), save),
  };
}
