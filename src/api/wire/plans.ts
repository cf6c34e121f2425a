import { type PlanContent } from '@/store/plans';

export interface PlanMade {
  plan: PlanContent;
  plan_id: string;
  /** In the time zone of the phone that asked. */
  created_at: string;
}

export interface BookSwapped {
  plan: PlanContent;
  /** The book that has come into the plan. It is missing if no day had to change. */
  book_id?: string;
  title?: string;
}

/** A book that a child who reads alone might take next. */
export interface SchoolCandidate {
  book_id: string;
  why: { code: string; goal?: string | null; genre?: string | null; prev?: string | null };
  notes: unknown[];
}
