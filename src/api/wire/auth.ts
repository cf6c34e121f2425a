/** What every sign-in tells the service about the phone. */
export interface HeldFamily {
  /** The family whose data the phone has. */
  held_family: string | null;
}

/** What every sign-in answers. */
export interface AuthResult {
  token: string;
  user_id: string;
  /**
   * Only on a child's own device: all accounts that the child has had. After a merge, there may be
   * one from each family.
   */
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
   * The family whose data the phone has. The session returns there if the user still belongs to it.
   * If this is left out, the session stays in the family to which it was last moved.
   */
  family_id?: string | null;
}

/** What every change of family answers. */
export interface ScopeResult {
  token: string;
  /** May have changed: when families merge, the two accounts of a child become one. */
  user_id?: string;
  family_id: string;
  membership_status: MembershipStatus;
  name?: string;
  joined_family?: boolean;
  /** The family whose data the phone has, if the user isn't in it any more, and why. */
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
  /** Paths on the service. If they are empty, the app opens the service's pages under `/legal`. */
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
  /** The session of the device that asks. */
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
