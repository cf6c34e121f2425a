/** What every sign-in says of the phone. */
export interface HeldFamily {
  /** The family whose data the phone has. */
  held_family: string | null;
}

/** What every sign-in answers. */
export interface AuthResult {
  token: string;
  user_id: string;
  /** All accounts of a child: homes that have become one may each have had one. */
  same_users?: string[];
  /** The family that the session is for. */
  family_id: string;
  /** `pending` until somebody in the family lets the user in. */
  membership_status: MembershipStatus;
  /** Only on a child's own device. */
  child_id?: string | null;
  child_name?: string | null;
  is_new?: boolean;
  /** The new account came by an invitation instead of getting a family of its own. */
  joined_family?: boolean;
  /** Families that have become part of this one. */
  absorbed_families?: string[];
  /** The service has lost the family whose data the phone has. */
  is_last_copy?: boolean;
}

export type MembershipStatus = 'pending' | 'active';

export interface ScopeRequest {
  /**
   * The family whose data the phone has: it stays there as long as it may. Without it the session stays
   * where the last change of family has brought it.
   */
  family_id?: string | null;
}

/** What every change of family answers. */
export interface ScopeResult {
  token: string;
  /** A merge may have joined the accounts of a child's devices. */
  user_id?: string;
  family_id: string;
  membership_status: MembershipStatus;
  name?: string;
  joined_family?: boolean;
  /** Where the user has been taken out since. */
  gone?: { name: string; reason: string } | null;
}

/** What an error answer holds; `X-Auth-Reason` says more about a 401. */
export interface ErrorBody {
  detail?: string;
  code?: string;
  params?: Record<string, unknown>;
}

/** The service's sign-in settings. */
export interface AuthConfig {
  sms_enabled?: boolean;
  region?: string;
  require_phone_on_register?: boolean;
  register_verify?: boolean;
  agreement_version?: string;
  /** Paths on the service; empty where the app's own pages hold. */
  terms_url?: string;
  privacy_url?: string;
  email_reset_enabled?: boolean;
  ai_filing?: { model: string; no: string } | null;
  contact?: { wechat_mp?: string; wechat_cs?: string; phone?: string; email?: string } | null;
  app_content?: Partial<
    Record<'zh' | 'en', { about?: { subtitle?: string; published_at?: string }; faq?: unknown }>
  > | null;
}

export interface CodeAnswer {
  /** In seconds. */
  resend_after?: number;
  /** The code itself, which only a service in development tells. */
  dev_code?: string;
}

export type ReauthChannel = 'password' | 'sms' | 'email';

/** How the user can confirm who they are before the account changes. */
export interface ReauthState {
  /** Confirmed recently: nothing to do. */
  fresh?: boolean;
  channels: ReauthChannel[];
  /** Masked addresses for the codes. */
  targets: { sms?: string; email?: string };
}

export type ReauthProof = { password: string } | { code: string; channel: 'sms' | 'email' };

export interface LoginSession {
  id: string;
  device: string;
  platform: string;
  app_version: string;
  ip: string;
  /** The one that asks. */
  current: boolean;
  last_seen_at: string;
  last_seen_ago_s: number;
  created_at: string;
  created_ago_s: number;
}

export interface DeactivationInfo {
  /** Families that the user has to hand over first. */
  blockers: { family_id: string; name: string; other_active: number }[];
  families: {
    id: string;
    name: string;
    role: string;
    books: number;
    logs: number;
    other_active: number;
  }[];
  can_deactivate: boolean;
}
