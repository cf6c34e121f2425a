import { appVersion } from '@/platform/device';

import { get, path, post } from './request';
import { uploadTimeoutMs } from './uploads';
import {
  type ContributionDetail,
  type ContributionsPage,
  type ContributionStatus,
  type FamilyBadges,
  type InsightReport,
  type MyReports,
  type ProposalAnswer,
  type ProposalScan,
} from './wire/contributions';

export type * from './wire/contributions';

/** How long a request may take. With pictures, this depends on their size. */
const timeoutFor = (images: (string | null | undefined)[]) =>
  images.some(Boolean) ? uploadTimeoutMs(images) : 20_000;

/** The id that the phone gives to a report, so that it counts once even if it arrives twice. */
interface Said {
  reportId?: string;
}

interface InsightReportOptions extends Said {
  title?: string | null;
  author?: string | null;
  /** A warning about the content. */
  tag?: string | null;
  how?: string | null;
  scope?: string | null;
  where?: string | null;
  photo?: string | null;
}

export const reportInsight = (
  bookId: string,
  reason: string,
  note?: string | null,
  { reportId, title, author, tag, how, scope, where, photo }: InsightReportOptions = {},
) =>
  post<{ auto_merged?: boolean }>(
    path`/books/${bookId}/report`,
    {
      report_id: reportId,
      reason,
      note: note || null,
      proposed_title: title || null,
      proposed_author: author || null,
      proposed_tag: tag ?? null,
      proposed_how: how ?? null,
      proposed_scope: scope ?? null,
      proposed_where: where || null,
      photo_base64: photo ?? null,
    } satisfies InsightReport,
    timeoutFor([photo]),
  );

export interface Proposal extends Said {
  values: Record<string, unknown>;
  /** Fields that the service is to read from the photos. */
  readFields?: string[];
  note?: string | null;
  evidenceImages?: string[];
  readAll?: boolean;
}

/** Corrects what the catalogue says about a book. */
export const submitProposal = (
  bookId: string,
  { reportId, values, readFields = [], note, evidenceImages = [], readAll }: Proposal,
) =>
  post<ProposalAnswer>(
    path`/books/${bookId}/proposals`,
    {
      report_id: reportId,
      values,
      read_fields: readFields.length > 0 ? readFields : null,
      note: note || null,
      evidence_images_base64: evidenceImages.length > 0 ? evidenceImages : null,
      ...(readAll && { read_all: true }),
    },
    timeoutFor(evidenceImages),
  );

export const fetchProposalScan = (bookId: string, scanId: string) =>
  get<ProposalScan>(path`/books/${bookId}/proposal-scans/${scanId}`);

export const submitComplaint = (
  bookId: string,
  kind: 'book' | 'user',
  reason: string,
  note?: string | null,
) =>
  post<{ ok?: boolean }>(path`/books/${bookId}/complaints`, { kind, reason, note: note ?? null });

/** The reasons from which a user chooses when they report an official book list. */
export const LIST_REPORT_REASONS_OFFICIAL = [
  'wrong_book',
  'missing_extra',
  'age_grade',
  'info',
  'unsuitable',
  'other',
] as const;

/** What the feedback is about, such as a book list, if it isn't about the app as a whole. */
export interface FeedbackRef {
  kind: string;
  id: string;
  reason?: string | null;
}

export const submitFeedback = (
  body: string,
  photos: string[] = [],
  ref?: FeedbackRef | null,
  { reportId }: Said = {},
) =>
  post(
    '/feedback',
    {
      report_id: reportId,
      body,
      photos_base64: photos.length > 0 ? photos : null,
      app_version: appVersion || null,
      // The service knows the app by this name on every system.
      platform: 'android',
      ...(ref && { ref_kind: ref.kind, ref_id: ref.id, reason: ref.reason ?? null }),
    },
    timeoutFor(photos),
  );

export async function fetchMyReports(): Promise<MyReports> {
  const answer = await get<Partial<MyReports> | null>('/me/reports', 15_000);
  const { reports = [], proposals = [], feedback = [], complaints = [] } = answer ?? {};
  return { reports, proposals, feedback, complaints };
}

/** The kinds of contribution in the order in which they are shown. */
export const CONTRIB_COUNT_ORDER = [
  'first_analysis',
  'cover_shared',
  'page_evidence',
  'isbn_named',
  'content_note',
  'proposal',
  'set_listing',
  'set_grouping',
  'report',
  'volume_report',
  'set_hint_vote',
  'printed_isbn',
  'book_fact',
  'vocab_missing',
  'app_feedback',
] as const;
export type ContributionKind = (typeof CONTRIB_COUNT_ORDER)[number];

export const CONTRIB_PAGE_SIZE = 30;

interface ContributionsQuery {
  /** `next` of the page before. */
  before?: string | null;
  status?: ContributionStatus | null;
  limit?: number;
  /** False is sent as `settle=0`, which the service ignores. */
  settle?: boolean;
}

export function myContributions({ before, status, limit, settle }: ContributionsQuery = {}) {
  const query = [
    before && `before=${encodeURIComponent(before)}`,
    status && `status=${status}`,
    limit && `limit=${limit}`,
    settle === false && 'settle=0',
  ].filter(Boolean);
  const asked = query.length > 0 ? `?${query.join('&')}` : '';
  return get<ContributionsPage>(`/me/contributions${asked}`, 20_000);
}

export const contributionDetail = (id: string) =>
  get<ContributionDetail>(path`/me/contributions/${id}`, 20_000);

export const familyBadges = () => get<FamilyBadges>('/me/family-badges', 20_000);

export async function markFamilyBadgesSeen(ids: string[]): Promise<void> {
  if (ids.length > 0) await post('/me/family-badges/seen', { ids });
}
