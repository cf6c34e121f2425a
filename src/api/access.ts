import { useEffect } from 'react';

import { notify } from '@/capsule';
import { parseJson } from '@/lib/json';
import { signal, useSignal } from '@/lib/signal';
import { countChildren } from '@/store/children';
import { kvGet, kvKeep } from '@/store/kv';

import { subscribeCurrentChild } from './current-child';
import { getMyMember } from './family-members';
import { isGuestNow, subscribeGuest } from './guest';
import { userStrings } from './languages';
import { type MembershipStatus } from './wire/auth';
import { type ChildDevicePerms, type MemberPerms } from './wire/family';

export type { MemberPerms } from './wire/family';

const PERMS = 'my_perms';
const MEMBERSHIP = 'my_membership_status';
const CHILD_ID = 'my_child_id';
const CHILD_PERMS = 'my_child_perms';

const ALL: MemberPerms = { log: true, inventory: true, plan: true, invite: true };
const NONE: MemberPerms = { log: false, inventory: false, plan: false, invite: false };

/** What a child may do on its own device. */
interface ChildPerms {
  plan: boolean;
  badges: boolean;
  manualLog: boolean;
}

const CHILD_DEFAULT: ChildPerms = { plan: true, badges: true, manualLog: false };

/** What the user of this device may do, as far as the phone knows. */
export interface AccessRecord {
  perms: MemberPerms;
  /** Waits to be let into the family. */
  pending: boolean;
  /** The child whose own device this is. */
  childId: string | null;
  isChild: boolean;
  childPerms: ChildPerms | null;
  hasChild: boolean;
  isManager: boolean;
  canLog: boolean;
  isGuest: boolean;
}

/** Not a child, and let in by the family. */
export const isGrownUp = ({ isChild, pending }: AccessRecord): boolean => !isChild && !pending;

/**
 * Whether a grown-up keeps a child's log on this phone. Only they get reminders, not a guest or a
 * child with its own device.
 */
export const keepsLog = ({ canLog, isChild, isGuest }: AccessRecord): boolean =>
  canLog && !isChild && !isGuest;

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A permission that `value` doesn't mention counts as granted. */
function normalizePerms(value: unknown): MemberPerms | null {
  if (!isRecord(value)) return null;
  const granted = (perm: keyof MemberPerms) => Boolean(value[perm] ?? true);
  return {
    log: granted('log'),
    inventory: granted('inventory'),
    plan: granted('plan'),
    invite: granted('invite'),
  };
}

const storedPerms = async () => normalizePerms(parseJson(await kvGet(PERMS)));

export const getCachedChildId = async (): Promise<string | null> => (await kvGet(CHILD_ID)) || null;

async function childAccess(childId: string): Promise<AccessRecord> {
  const [perms, own] = await Promise.all([storedPerms(), kvGet(CHILD_PERMS)]);
  return {
    perms: { ...NONE, log: true, inventory: perms?.inventory ?? true },
    pending: false,
    childId,
    isChild: true,
    childPerms: { ...CHILD_DEFAULT, ...(parseJson(own) as Partial<ChildPerms> | null) },
    hasChild: true,
    isManager: false,
    canLog: true,
    isGuest: false,
  };
}

async function grownUpAccess(): Promise<AccessRecord> {
  const [status, stored, me, hasChild] = await Promise.all([
    kvGet(MEMBERSHIP),
    storedPerms(),
    getMyMember(),
    // If the children can't be counted, say because the database is busy, logging stays possible.
    countChildren().then(
      (count) => count > 0,
      () => true,
    ),
  ]);
  const pending = status === 'pending';
  const granted = stored ?? (me?.role === 'member' ? normalizePerms(me.perms) : null) ?? ALL;
  const perms = pending ? NONE : granted;
  return {
    perms,
    pending,
    childId: null,
    isChild: false,
    childPerms: null,
    hasChild,
    isManager: !pending && me?.role !== 'member',
    canLog: perms.log && hasChild,
    isGuest: isGuestNow(),
  };
}

const latest = signal<AccessRecord | null>(null);
let asked = 0;
let shown = 0;

export async function getMyAccess(): Promise<AccessRecord> {
  const turn = ++asked;
  const childId = await getCachedChildId();
  const access = await (childId ? childAccess(childId) : grownUpAccess());
  // A call that began earlier but took longer may have read old data, so it changes nothing.
  if (turn > shown) {
    shown = turn;
    if (JSON.stringify(access) !== JSON.stringify(latest.get())) latest.set(access);
  }
  return access;
}

export const getMyPerms = async (): Promise<MemberPerms> => (await getMyAccess()).perms;

/** Call it when something has changed that access depends on, so that the screens follow. */
export async function refreshAccess(): Promise<void> {
  await getMyAccess();
}

const UNKNOWN: Omit<AccessRecord, 'isGuest'> = {
  perms: ALL,
  pending: false,
  childId: null,
  isChild: false,
  childPerms: null,
  hasChild: true,
  isManager: true,
  canLog: true,
};

/** Until access is known nothing is refused. */
export function useMyAccess(): AccessRecord {
  const access = useSignal(latest);
  useEffect(() => {
    const look = () => void getMyAccess().catch(() => undefined);
    // `subscribeGuest` also calls its listener at the beginning, so access is read right away.
    const leave = [subscribeGuest(look), subscribeCurrentChild(look)];
    return () => leave.forEach((end) => end());
  }, []);
  return access ?? { ...UNKNOWN, isGuest: isGuestNow() };
}

export const useMyPerms = (): MemberPerms => useMyAccess().perms;

/** Whether the user may change the name under a reading. Ordinary members and children may not. */
export async function canEditSignature(): Promise<boolean> {
  if (await getCachedChildId()) return false;
  return (await getMyMember())?.role !== 'member';
}

export async function setCachedPerms(value: unknown): Promise<void> {
  const perms = normalizePerms(value);
  if (!perms) return;
  await kvKeep(PERMS, JSON.stringify(perms));
  await refreshAccess();
}

export async function setCachedMembership(
  status: MembershipStatus,
  { announce = true } = {},
): Promise<void> {
  const before = await kvGet(MEMBERSHIP);
  await kvKeep(MEMBERSHIP, status);
  if (announce && before === 'pending' && status === 'active') {
    const { capsule } = await userStrings();
    notify(capsule.myApproved, {
      detail: capsule.myApprovedDetail,
      tone: 'success',
      route: '/(tabs)',
    });
  }
  await refreshAccess();
}

export async function setCachedChildPerms(value: ChildDevicePerms | undefined): Promise<void> {
  if (!isRecord(value)) return;
  const allowed = (perm: keyof ChildDevicePerms, usual: boolean) =>
    perm in value ? Boolean(value[perm]) : usual;
  const perms: ChildPerms = {
    plan: allowed('plan', CHILD_DEFAULT.plan),
    badges: allowed('badges', CHILD_DEFAULT.badges),
    manualLog: allowed('manual_log', CHILD_DEFAULT.manualLog),
  };
  await kvKeep(CHILD_PERMS, JSON.stringify(perms));
  await refreshAccess();
}

/**
 * Null: this device isn't a child's own. `undefined`: the service didn't say, so nothing changes.
 */
export async function setCachedChildId(childId: string | null | undefined): Promise<void> {
  if (childId === undefined || (childId || null) === (await getCachedChildId())) return;
  await kvKeep(CHILD_ID, childId || '');
  await refreshAccess();
}
