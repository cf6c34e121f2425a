/** Says what is wrong with a book's evaluation, title or cover, or warns of its content. */
export interface InsightReport {
  /**
   * The id that the phone has given to the report, so that it counts once even if it arrives twice.
   */
  report_id?: string;
  reason: string;
  note: string | null;
  proposed_title: string | null;
  proposed_author: string | null;
  proposed_tag: string | null;
  proposed_how: string | null;
  proposed_scope: string | null;
  proposed_where: string | null;
  photo_base64: string | null;
}

export interface ProposalAnswer {
  /** Set if the service reads the photos first: the id by which the phone asks for the outcome. */
  scan_id?: string;
  status: string;
  proposal_id?: string;
  items?: { status: string; proposal_id?: string }[];
}

export interface ProposalScan {
  status: 'checking' | (string & {});
  outcome?: string;
  items?: { status: string; field: string; value: unknown }[];
  filled_isbn?: string | null;
}

export interface FeedbackItem {
  id: string;
  created_at: string;
  /** `open` until it was dealt with. */
  status: string;
  body: string;
  photos?: number;
  ref_kind?: string | null;
  ref_title?: string | null;
  reason?: string | null;
  reply?: string | null;
  replied_at?: string | null;
}

export interface ComplaintItem {
  id: string;
  kind: 'book' | 'user' | (string & {});
  reason: string;
  status: string;
  action?: string | null;
  outcome?: string | null;
  book_id?: string | null;
  book_title?: string | null;
  reply?: string | null;
  resolved_at?: string | null;
  created_at: string;
}

export interface ProposalItem {
  id: string;
  /** `open`, `adopted`, `rejected`, `superseded` */
  status: string;
  field: string;
  value: string | null;
  note?: string | null;
  ai_verdict?: {
    corrected_from?: string | null;
    /** Why the value couldn't be read off the photos. */
    unread?: string;
    [more: string]: unknown;
  } | null;
}

export interface ReportItem {
  id?: string;
  status: string;
  reason: string;
  proposed_tag?: string | null;
  proposed_title?: string | null;
  note?: string | null;
  reevaluated_at?: string | null;
}

/** Whatever the user has reported. */
export interface MyReports {
  reports: ReportItem[];
  proposals: ProposalItem[];
  feedback: FeedbackItem[];
  complaints: ComplaintItem[];
}

export type ContributionStatus = 'pending' | 'effective' | 'superseded' | 'rejected' | 'reverted';

interface BriefBook {
  id: string;
  title: string;
  cover_url: string | null;
}

export interface ContributionItem {
  id: string;
  kind: string;
  status: ContributionStatus;
  batch_id: string | null;
  book: BriefBook | null;
  detail: Record<string, unknown> | null;
  reason: string | null;
  /** How many families it has helped. */
  reach: number;
  is_first: boolean;
  created_at: string;
}

export interface ContributionDetail {
  kind: string;
  status: ContributionStatus;
  book: (BriefBook & { author: string | null }) | null;
  proposals?: ProposalItem[];
  report?: ReportItem | null;
  volume_report?: { status: string; kind: string; note: string | null } | null;
  created_at: string;
  effective_at: string | null;
  resolved_at: string | null;
  reach: number;
}

export interface ContributionsPage {
  items: ContributionItem[];
  /** Where the following page begins. */
  next: string | null;
  name_public: boolean;
  family: {
    reach: number;
    /** By kind. */
    counts: Record<string, number>;
    members: { user_id: string | null; child_id: string | null; n: number }[];
    badges?: ContribBadge[];
  };
  mine: { pending: number; reach: number };
}

export interface ContribBadge {
  id: string;
  key: string;
  /** Null for a badge that has no steps. */
  tier: number | null;
  date: string;
  seen: boolean;
  book?: BriefBook | null;
  detail?: { tag?: string } | null;
}

export interface FamilyBadges {
  badges: ContribBadge[];
  /** How much the family has done, by series of badges. */
  have: Record<string, number>;
  /** How much each badge of a series takes, the lowest first. */
  tiers: Record<string, number[]>;
  guide_near: { have: number; need: number; book?: BriefBook | null } | null;
  allround: { have: number; need: number };
  /** Until when the founders' badge can be earned. */
  founder_window: { open: boolean; end: string } | null;
  top: { book: BriefBook; n: number }[];
}
