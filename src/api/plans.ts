import { orSync } from './or-sync';
import { path, post } from './request';
import { type BookSwapped, type PlanMade, type SchoolCandidate } from './wire/plans';

export type { SchoolCandidate } from './wire/plans';

/**
 * Has the service make a plan. Its first day is today in this phone's time zone. If the user already
 * sees a plan of today (`shown`), the new one brings other books.
 */
export const generatePlan = (childId: string, shown: string | null = null) =>
  orSync(
    post<PlanMade>('/plan', {
      child_id: childId,
      shown,
      zone: -new Date().getTimezoneOffset(),
    }),
  );

/** Puts another book in the place of a planned one; `to` says where it comes from. */
export const swapPlanBook = (
  planId: string,
  bookId: string,
  reason: string | null,
  to: 'list' | 'shelf' | null = null,
) => orSync(post<BookSwapped>(path`/plan/${planId}/swap`, { book_id: bookId, reason, to }));

/** Next books for a child who reads alone. */
export const fetchSchoolCandidates = (childId: string | null, skip: string[] = [], n?: number) =>
  post<{ items?: SchoolCandidate[] }>('/plan/school', { child_id: childId, skip, n });
