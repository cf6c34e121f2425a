import { type MembershipStatus } from './auth';

export interface MemberPerms {
  log: boolean;
  inventory: boolean;
  plan: boolean;
  invite: boolean;
}
export type MemberPerm = keyof MemberPerms;

export type FamilyRole = 'owner' | 'admin' | 'member';

export interface FamilyMember {
  /** The user's id. */
  id: string;
  role: FamilyRole;
  is_owner?: boolean;
  /** What the family calls them. */
  relation: string;
  display_name: string;
  email?: string | null;
  phone?: string | null;
  avatar_url?: string | null;
  perms: MemberPerms;
  membership_status: MembershipStatus;
  joined_at?: string;
}

/** The account behind a child's own devices. */
export interface ChildAccount {
  id: string;
  child_id: string;
  /** Whether a device is signed in to it. */
  has_device: boolean;
}

interface MergeSide {
  family_id: string;
  name: string;
  members: number;
  books: number;
  logs: number;
}

/** A request to become one family, as this side sees it. */
export interface FamilyMerge {
  id: string;
  direction: 'incoming' | 'outgoing';
  primary_family_id: string;
  mine: MergeSide;
  theirs: MergeSide;
}

export interface FamilyRecord {
  id: string;
  name: string;
  /** Empty if the user may not invite anybody. */
  invite_code: string;
  require_approval: boolean;
  members: FamilyMember[];
  merge: FamilyMerge | null;
  child_accounts: ChildAccount[];
}

/** One of the families that the user belongs to. */
export interface FamilyMembership {
  family_id: string;
  name: string;
  relation: string;
  role: FamilyRole;
  membership_status: MembershipStatus;
  is_current: boolean;
  /** The children's names. */
  children: string[];
}

export interface FamilyInvite {
  id: string;
  family_name: string;
  inviter?: string | null;
  members?: number;
}

/** How much a family has, known before the first download has brought it. */
export interface FamilyOverview {
  children: number;
  shelf: number;
  logs: number;
}

/** What a parent lets a child do on its own device. */
export interface ChildDevicePerms {
  plan?: boolean | null;
  badges?: boolean | null;
  manual_log?: boolean | null;
  inventory?: boolean | null;
}
export type ChildDevicePerm = keyof ChildDevicePerms;

export interface MeRecord {
  user_id: string;
  email: string;
  phone: string | null;
  name_public: boolean;
  child_id?: string | null;
  child_perms?: ChildDevicePerms;
  family: FamilyRecord;
  families: FamilyMembership[];
  max_families: number;
  overview: FamilyOverview;
  invites: FamilyInvite[];
}

/** What every sync answer tells about the family. */
export interface FamilySnapshot {
  name?: string;
  members: FamilyMember[];
  child_accounts?: ChildAccount[];
  /** Null: there is none. Absent: unknown. */
  merge_incoming?: { id: string; from_name: string } | null;
}

export interface ChildPairCode {
  code: string;
  /** Seconds. */
  expires_in: number;
}

export interface ChildDeviceList {
  devices: { id: string; device: string; platform: string; last_seen_at: string }[];
  perms: Record<ChildDevicePerm, boolean> | null;
  consent: { version: string; agreed: boolean } | null;
}
