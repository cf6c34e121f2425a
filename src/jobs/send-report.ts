/*
 * Sends one report to the service and returns the thanks that fit the answer. `sendReport` picks
 * the path by the payload's kind; each path sends first and reads the user's strings afterwards,
 * with both steps under one scope guard. Nothing is caught here, so a failed request rejects and
 * the caller knows that the report hasn't gone through. Corrections that are still being checked
 * are handed to `watchProposals` instead of being thanked for.
 */
import {
  type ProposalAnswer,
  reportInsight,
  submitFeedback,
  submitProposal,
} from '@/api/contributions';
import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { sync } from '@/sync';

import { watchProposals } from './proposal-watch';
import {
  type BookCorrection,
  type BookReport,
  type FeedbackPayload,
  type ReportPayload,
} from './report-payload';

interface ReportedBook {
  bookId: string;
  bookTitle: string;
}

/** What the user says about a book, or with an empty `bookId` about the app or a list. */
export interface UserReport extends ReportedBook {
  /**
   * Goes along as `reportId` with the request, whatever the kind of report.
   */
  id: string;
  payload: ReportPayload;
}

/**
 * Thanks the user once the report has left the outbox. Undefined while the service still checks the
 * report: another notice tells the result later.
 */
type Tell = (() => void) | undefined;

export function sendReport({ id, payload, ...book }: UserReport): Promise<Tell> {
  switch (payload.kind) {
    case 'feedback':
      return sendFeedback(id, payload);
    case 'report':
      return sendBookReport(id, book, payload);
    case 'proposal':
      return sendCorrection(id, book, payload);
  }
}

/**
 * Only builds the notice. Nothing is shown until the caller runs the returned function.
 */
const thank = (title: string, detail: string | undefined, route: string) => () =>
  notify(title, { detail, tone: 'success', route });

async function sendFeedback(
  reportId: string,
  { body, photos, ref }: FeedbackPayload,
): Promise<Tell> {
  const guard = scopeGuard();
  const about = ref && { kind: ref.kind, id: ref.id, reason: ref.reason };
  await guard(submitFeedback(body, photos, about, { reportId }));
  const { listReport, ...t } = await guard(userStrings());
  return ref
    ? thank(listReport.sentToast(ref.title), listReport.sentDetail, '/reports')
    : thank(t.feedbackSentToast, t.feedbackSentDetail, '/reports');
}

async function sendBookReport(
  reportId: string,
  { bookId, bookTitle }: ReportedBook,
  { reason, note, proposal, contentNote }: BookReport,
): Promise<Tell> {
  const guard = scopeGuard();
  // Without a `contentNote` all of these are simply absent. `photo` is put last into the request,
  // so no spread field can replace it.
  const { photoBase64: photo, ...content } = contentNote ?? {};
  const answer = await guard(
    reportInsight(bookId, reason, note, { reportId, ...proposal, ...content, photo }),
  );
  const { coverWrong: t, reportOutbox, reportedToast } = await guard(userStrings());
  // Decided before `auto_merged` is looked at, so a wrong cover gets its own thanks whatever the
  // service answered.
  if (reason === 'cover_wrong') {
    return thank(t.reportedNoPhoto, t.reportedNoPhotoDetail(bookTitle), `/book/${bookId}`);
  }
  if (!answer?.auto_merged) return thank(reportedToast, undefined, '/contributions');
  // Not awaited: the thanks needn't wait until the changed book has arrived.
  void sync();
  return thank(reportOutbox.applied(bookTitle), reportOutbox.appliedSync, `/book/${bookId}`);
}

/** The proposals that are still being checked. */
function openIn({ items, proposal_id }: ProposalAnswer): string[] {
  // Items with the states checking, adopted, checking give two ids. An answer without items stands
  // for a single proposal.
  const ids = items
    ? items.filter(({ status }) => status === 'checking').map((item) => item.proposal_id)
    : [proposal_id];
  return ids.filter((id) => id !== undefined);
}

async function sendCorrection(
  reportId: string,
  book: ReportedBook,
  { values, readFields, note, photos, readAll }: BookCorrection,
): Promise<Tell> {
  const guard = scopeGuard();
  const proposal = { reportId, values, readFields, note, evidenceImages: photos, readAll };
  const answer = await guard(submitProposal(book.bookId, proposal));
  const { reportOutbox: t } = await guard(userStrings());
  const { bookId, bookTitle } = book;
  const adopted = answer.items?.filter(({ status }) => status === 'adopted').length ?? 0;
  // The watch follows the whole scan, so it needs no proposal ids. This returns before any sync or
  // thanks.
  if (answer.scan_id) {
    await watchProposals({ ...book, scanId: answer.scan_id, proposalIds: [] });
    return undefined;
  }
  // Counting the items matters while the answer as a whole is `checking`: if one of three is
  // adopted already, the phone fetches it now.
  if (adopted > 0 || answer.status === 'adopted' || answer.status === 'partial') void sync();
  switch (answer.status) {
    case 'adopted':
      return thank(t.applied(bookTitle), t.appliedSync, `/book/${bookId}`);
    case 'checking':
      await watchProposals({ ...book, proposalIds: openIn(answer) });
      return undefined;
    case 'partial':
      return thank(t.partial(bookTitle, adopted), t.partialTail, '/contributions');
    // Also taken when the answer has no status.
    default:
      return thank(t.sent(bookTitle), t.sentDetail, '/contributions');
  }
}
