/*
 * Turns the parts of a single contribution's detail into ready texts and chips. The functions keep
 * no state: each takes the strings and a record from the service and returns plain values. The
 * chips share one scheme of tones, with 'ok' for what was accepted, 'dim' for what was turned down
 * and 'open' for what is undecided.
 */
import {
  type ContributionDetail,
  type ProposalItem,
  type ReportItem,
} from '@/api/wire/contributions';
import { isContentTag } from '@/constants/content-notes';
import { type UiStrings } from '@/strings';

import { type ChipTone } from '../status-chip';
import { textOr } from './rows';

interface Chip {
  tone: ChipTone;
  label: string;
}

/** What the user has proposed for a field, and what became of it. */
export function proposalRow(t: UiStrings, { field, value, status, ai_verdict }: ProposalItem) {
  // A missing value means two things: while the proposal is open the photo is still being read,
  // and afterwards nothing was read from it.
  const isReading = !value && status === 'open';
  const typed = ai_verdict?.corrected_from;
  // A field without a label of its own gets an empty one. Since noValue is filled in every case,
  // it is meant for display only where value is empty.
  return {
    label: Object.hasOwn(t.reportModal.fields, field) ? textOr(t.reportModal.fields, field) : '',
    value: value && field === 'language_of_text' ? textOr(t.reportModal.langValues, value) : value,
    noValue: isReading ? t.reportsPage.readingFromPhoto : t.reportsPage.notReadFromPhoto,
    corrected: typed ? t.reportsPage.correctedFrom(typed) : null,
    chip: {
      tone: status === 'adopted' ? 'ok' : status === 'open' ? 'open' : 'dim',
      label: isReading ? t.reportsPage.readingStatus : textOr(t.reportsPage.proposalStatus, status),
    } satisfies Chip as Chip,
  };
}

/**
 * The order decides. A settled status comes before the re-evaluation, so a dismissed report that
 * was also re-evaluated reads as dismissed.
 */
function reportChip({ reportsPage: t }: UiStrings, report: ReportItem): Chip {
  if (report.status === 'resolved') return { tone: 'ok', label: t.statusResolved };
  if (report.status === 'dismissed') return { tone: 'dim', label: t.statusDismissed };
  if (report.reevaluated_at) return { tone: 'ok', label: t.reevaluated };
  return { tone: 'open', label: t.statusOpen };
}

/** What was reported about a book. */
export function reportRow(t: UiStrings, report: ReportItem) {
  const { proposed_tag: tag, proposed_title: title, reevaluated_at: at, status } = report;
  // A known content tag says more than the general reason, so the reason is used only without one.
  const about = isContentTag(tag)
    ? t.contentTags[tag]
    : textOr(t.reportModal.reasons, report.reason);
  return {
    chip: reportChip(t, report),
    text: [about, title && t.common.quoted(title)].filter(Boolean).join(' · '),
    note: report.note ? t.common.quoted(report.note) : null,
    reevaluated: at && status === 'open' ? t.reportsPage.reevaluatedAt(t.shortDate(at)) : null,
  };
}

export function volumeRow(
  t: UiStrings,
  { status, kind, note }: NonNullable<ContributionDetail['volume_report']>,
) {
  const { volumeKinds, volumeStatus } = t.contrib.detail;
  // Whatever is neither applied nor rejected counts as open, including a status this code doesn't
  // know.
  const tone: ChipTone = status === 'applied' ? 'ok' : status === 'rejected' ? 'dim' : 'open';
  return {
    chip: { tone, label: textOr(volumeStatus, status) },
    text: textOr(volumeKinds, kind),
    note: note ? t.common.quoted(note) : null,
  };
}

/** When the contribution was sent, and when it was settled. */
export function datesLine(t: UiStrings, detail: ContributionDetail): string {
  const { created_at, effective_at, resolved_at } = detail;
  const { detail: words } = t.contrib;
  // Gives two parts at most. If there are both an effective and a resolved date, only the
  // effective one is told. With neither, the filter drops the second part, so no separator is left
  // hanging.
  return [
    words.submitted(created_at ? t.shortDate(created_at) : ''),
    effective_at
      ? words.effective(t.shortDate(effective_at))
      : resolved_at && words.resolved(t.shortDate(resolved_at)),
  ]
    .filter(Boolean)
    .join(' · ');
}
