import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';

import { getCachedFamilyView, type FamilyView } from '@/api/family-members';
import { scopeTurn } from '@/api/scope';
import { fetchMe, patchPeekedMe, peekMe } from '@/api/session';
import {
  type FamilyInvite,
  type FamilyMember,
  type FamilyMembership,
  type FamilyRecord,
  type MeRecord,
} from '@/api/wire/family';
import { currentScopeEpoch, scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { useHandler } from '@/lib/use-handler';
import { onAppActive } from '@/platform/app-state';

const MAX_FAMILIES = 3;

interface Known {
  /** Nothing at all is known yet. */
  loading: boolean;
  /** The service is being asked. */
  fetching: boolean;
  /** The service has answered since the last change of family. */
  live: boolean;
  family: FamilyRecord | null;
  /** What the phone remembers of the family: no invite code, no approval, no merge. */
  cached: FamilyRecord | null;
  userId: string;
  email: string;
  phone: string;
  families: FamilyMembership[];
  maxFamilies: number;
  invites: FamilyInvite[];
}

export interface FamilyInfo extends Omit<Known, 'cached'> {
  /** The live family, else what the phone remembers of it. */
  view: FamilyRecord | null;
  me: FamilyMember | null;
  iAmManager: boolean;
  activeMembers: FamilyMember[];
  dropInvite: (id: string) => void;
  reload: () => Promise<void>;
  /** Changes the family wherever it is held, unless the phone is in another one by now. */
  patch: (change: (family: FamilyRecord) => FamilyRecord) => void;
}

const told = (me: MeRecord) => ({
  live: true,
  family: me.family,
  userId: me.user_id,
  email: me.email,
  phone: me.phone ?? '',
  families: me.families ?? [],
  maxFamilies: me.max_families ?? MAX_FAMILIES,
  invites: me.invites ?? [],
});

function atFirst(): Known {
  const me = peekMe();
  return {
    loading: !me,
    fetching: true,
    live: false,
    family: null,
    cached: null,
    userId: '',
    email: '',
    phone: '',
    families: [],
    maxFamilies: MAX_FAMILIES,
    invites: [],
    ...(me && told(me)),
  };
}

const rememberedFamily = ({ name, members }: FamilyView): FamilyRecord | null =>
  name && members.length > 0
    ? {
        id: '',
        name,
        invite_code: '',
        require_approval: false,
        members,
        merge: null,
        child_accounts: [],
      }
    : null;

const warn = (error: unknown) => console.warn('[family]', error);

/** The family as every family screen shows it: at once what is known, then what the service says. */
export function useFamilyInfo(): FamilyInfo {
  const [known, setKnown] = useState(atFirst);
  const drawnIn = useSignal(scopeEpoch);
  const started = useRef(0);
  const delivered = useRef(0);
  const seenEpoch = useRef(-1);
  const learn = (part: Partial<Known>) => setKnown((before) => ({ ...before, ...part }));

  async function reload(): Promise<void> {
    const mine = ++started.current;
    const epoch = currentScopeEpoch();
    if (seenEpoch.current !== epoch && seenEpoch.current >= 0) {
      learn({ family: null, cached: null, invites: [], live: false });
    }
    seenEpoch.current = epoch;
    const view = await getCachedFamilyView();
    const isCurrent = () => epoch === currentScopeEpoch();
    if (isCurrent()) {
      const kept = peekMe();
      learn({
        cached: rememberedFamily(view),
        ...(view.userId && { userId: view.userId }),
        ...(view.families.length > 0 && { families: view.families }),
        ...(kept && told(kept)),
      });
    }
    learn({ loading: false, fetching: true });
    const me = await fetchMe().catch(() => null);
    // An answer that was overtaken is older than what is shown.
    if (me && isCurrent() && mine > delivered.current) {
      delivered.current = mine;
      learn(told(me));
    }
    if (mine !== started.current) return;
    learn({ fetching: false });
    if (!isCurrent()) reload().catch(warn);
  }
  const look = useHandler(() => void reload().catch(warn));
  useFocusEffect(
    useCallback(() => {
      look();
      // The phone may have lain there with this page open while others changed the family.
      return onAppActive((inFront) => inFront && look());
    }, [look]),
  );

  // A page that lies below another one must not show the former family either.
  useEffect(() => {
    if (seenEpoch.current < 0 || seenEpoch.current === drawnIn) return;
    void scopeTurn(async () => {
      if (seenEpoch.current !== currentScopeEpoch()) look();
    });
  }, [drawnIn, look]);

  const { cached, ...rest } = known;
  const view = known.family ?? cached;
  const me = view?.members.find(({ id }) => id === known.userId) ?? null;
  return {
    ...rest,
    view,
    me,
    iAmManager: !!me && me.role !== 'member',
    activeMembers: view?.members.filter((one) => one.membership_status === 'active') ?? [],
    reload,
    dropInvite(id) {
      const without = (invites: FamilyInvite[]) => invites.filter((invite) => invite.id !== id);
      setKnown((before) => ({ ...before, invites: without(before.invites) }));
      patchPeekedMe((record) => ({ ...record, invites: without(record.invites ?? []) }));
    },
    patch(change) {
      if (drawnIn !== currentScopeEpoch()) return;
      setKnown((before) => ({
        ...before,
        family: before.family && change(before.family),
        cached: before.cached && change(before.cached),
      }));
      patchPeekedMe((record) => ({ ...record, family: change(record.family) }));
    },
  };
}
