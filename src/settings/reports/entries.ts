/*
 * Turns feedback and complaints, which have different fields, into one kind of entry that a card
 * can show. `reportEntries` converts each item with the function for its kind, pairs the result
 * with its time of creation, sorts the pairs and then drops the times. The functions are pure:
 * texts come from the strings passed in, and whether a reply is new is told by the set of fresh
 * ids.
 */
import { type ComplaintItem, type FeedbackItem } from '@/api/wire/contributions';
import { type UiStrings } from '@/strings';
import { type GlyphName } from '@/ui/symbols';

import { textOr } from '@/milestones/contributions/rows';
import { type ChipTone } from '@/milestones/status-chip';

/** Something that the user has told the makers of the app, and their reply. */
export interface ReportEntry {
  id: string;
  chip: { tone: ChipTone; label: string };
  glyph: GlyphName;
  head: string;
  lines: string[];
  meta: string;
  reply: { text: string; day: string } | null;
  /** The book whose page opens when the user taps the card. */
  bookId: string | null;
}

/**
 * Cuts a time down to its date: `2025-03-05 10:00:00` becomes `2025-03-05`. A missing time gives
 * an empty text.
 */
const dayOf = (time?: string | null) => time?.slice(0, 10) ?? '';

/**
 * An empty text counts as no reply. The day may be empty even if there is a reply.
 */
const replyOf = (text?: string | null, at?: string | null) =>
  text ? { text, day: dayOf(at) } : null;

function feedbackEntry(t: UiStrings, item: FeedbackItem, isNew: boolean): ReportEntry {
  const { reportsPage: words, listReport } = t;
  const { id, ref_kind, ref_title, reason, body, photos, reply, status } = item;
  const isList = ref_kind === 'list';
  // The order decides: a new reply comes before an earlier one, and any reply before the status.
  // Feedback that is still `open` but has been answered is therefore shown as replied.
  const chip = (): ReportEntry['chip'] => {
    if (isNew) return { tone: 'open', label: words.feedbackNewReply };
    if (reply) return { tone: 'ok', label: words.feedbackReplied };
    if (status === 'open') return { tone: 'open', label: words.statusOpen };
    return { tone: 'dim', label: words.feedbackClosed };
  };
  // Only a reason that the strings list themselves gets a line. `Object.hasOwn` also rules out
  // inherited names such as `toString`, which a plain lookup would find.
  const why = isList && reason && Object.hasOwn(listReport.reasons, reason);
  return {
    id,
    chip: chip(),
    glyph: isList ? 'flag' : 'chatBubble',
    head: isList ? listReport.cardHead(ref_title ?? '') : words.kindFeedback,
    lines: [why ? textOr(listReport.reasons, reason) : '', body].filter(Boolean),
    meta: [dayOf(item.created_at), photos ? words.feedbackPhotos(photos) : '']
      .filter(Boolean)
      .join(' · '),
    reply: replyOf(reply, item.replied_at),
    bookId: null,
  };
}

/**
 * An open complaint gives its result away to no later test. After that the action counts before
 * the outcome: `book_restricted` gives the text for restricted, `hidden` the one for users. Only
 * without an action does the outcome decide.
 */
function resultOf({ reportsPage }: UiStrings, { status, action, outcome }: ComplaintItem): string {
  const { complaintResult: t } = reportsPage;
  if (status === 'open') return t.open;
  if (action?.includes('restricted')) return t.restricted;
  if (action?.includes('adult')) return t.adult;
  if (action) return t.user;
  return outcome === 'violation' ? t.violation : t.ok;
}

function complaintEntry(t: UiStrings, item: ComplaintItem): ReportEntry {
  const { reportsPage: words, contrib } = t;
  const { id, kind, reason, status, action, outcome, book_id, book_title } = item;
  const isBook = kind === 'book';
  const chip = (): ReportEntry['chip'] => {
    if (status === 'open') return { tone: 'open', label: words.complaintOpen };
    if (outcome === 'violation') return { tone: 'ok', label: words.complaintDone };
    return { tone: 'dim', label: words.complaintNoIssue };
  };
  // A book without a title gives an empty subject, which the filter below removes, so that no
  // separator is left hanging.
  const subject = isBook
    ? book_title && t.common.bookTitle(book_title)
    : words.complaintUserPage(book_title ?? '');
  const reasons = isBook ? contrib.complaintReasonsBook : contrib.complaintReasonsUser;
  return {
    id,
    chip: chip(),
    glyph: 'flag',
    head: isBook ? words.kindComplaintBook : words.kindComplaintUser,
    lines: [[textOr(reasons, reason), subject].filter(Boolean).join(' · ')],
    meta: `${dayOf(item.created_at)} · ${resultOf(t, item)}`,
    reply: replyOf(item.reply, item.resolved_at),
    // A book that was taken down has no page any more.
    bookId: action?.includes('restricted') ? null : (book_id ?? null),
  };
}

/** All that the user has sent, the newest first. */
export function reportEntries(
  t: UiStrings,
  feedback: FeedbackItem[],
  complaints: ComplaintItem[],
  fresh: ReadonlySet<string>,
): ReportEntry[] {
  // The times are compared as text, so both lists need the same format with the year first. Equal
  // times compare as equal, and as the sort is stable, feedback stays ahead of complaints. An item
  // without a time gets an empty text and goes to the end.
  return [
    ...feedback.map((item) => ({
      at: item.created_at ?? '',
      entry: feedbackEntry(t, item, fresh.has(item.id)),
    })),
    ...complaints.map((item) => ({ at: item.created_at ?? '', entry: complaintEntry(t, item) })),
  ]
    .sort((a, b) => (a.at < b.at ? 1 : -Number(a.at > b.at)))
    .map(({ entry }) => entry);
}
