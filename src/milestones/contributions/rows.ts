/*
 * Turns the contributions that the server sends into list rows and gives each row its look, its
 * words and its target. toRows first folds batches together; subLine then needs the whole row
 * because its text depends on the count, while the other helpers work on a single item or code.
 * Codes that the app doesn't know yet must not break a row, so the lookups have fallbacks.
 */
import { type ContributionKind } from '@/api/contributions';
import { type ContributionItem, type ContributionStatus } from '@/api/wire/contributions';
import { isContentTag } from '@/constants/content-notes';
import { type UiStrings } from '@/strings';
import { type GlyphName } from '@/ui/symbols';

import { type ChipTone } from '../status-chip';

/** Things that were sent together are one row. */
export interface ContributionRow {
  item: ContributionItem;
  count: number;
}

/**
 * Rows keep the order in which their first items came. A batch with the statuses effective,
 * pending, effective becomes one row with count 3 and status pending; apart from the status, the
 * row shows its first item.
 */
export function toRows(items: ContributionItem[]): ContributionRow[] {
  const rows: ContributionRow[] = [];
  const byBatch = new Map<string, ContributionRow>();
  for (const item of items) {
    const known = item.batch_id ? byBatch.get(item.batch_id) : undefined;
    if (known) {
      known.count += 1;
      // One pending item makes the whole row pending. The item is copied, since changing it in
      // place would alter the caller's page.
      if (item.status === 'pending') known.item = { ...known.item, status: 'pending' };
      continue;
    }
    const row = { item, count: 1 };
    rows.push(row);
    if (item.batch_id) byBatch.set(item.batch_id, row);
  }
  return rows;
}

const TONES: Record<ContributionStatus, ChipTone> = {
  pending: 'open',
  effective: 'ok',
  superseded: 'ok',
  rejected: 'dim',
  reverted: 'dim',
};

/**
 * The fallback is for a status that arrives at run time without being in the type.
 */
export const toneOf = (status: ContributionStatus): ChipTone => TONES[status] ?? 'dim';

export const GLYPHS: Record<ContributionKind, GlyphName> = {
  first_analysis: 'barcode',
  cover_shared: 'image',
  page_evidence: 'autoStories',
  isbn_named: 'search',
  content_note: 'flag',
  proposal: 'edit',
  set_listing: 'libraryBooks',
  set_grouping: 'libraryBooks',
  report: 'error',
  volume_report: 'libraryBooks',
  set_hint_vote: 'libraryBooks',
  printed_isbn: 'barcode',
  book_fact: 'factCheck',
  vocab_missing: 'translate',
  app_feedback: 'chatBubble',
};

/** The text of a code, or the code itself where only a newer version has words for it. */
export const textOr = (table: object, code: string): string =>
  Object.hasOwn(table, code) ? (table as Record<string, string>)[code] : code;

export const kindTitle = ({ contrib }: UiStrings, kind: string): string =>
  textOr(contrib.itemTitle, kind);

const DETAILED = new Set(['proposal', 'report', 'content_note', 'volume_report']);

/** Where a row leads, if anywhere. */
export function routeOf({ kind, id, book }: ContributionItem): string | null {
  // These kinds open their own page even if they have a book.
  if (DETAILED.has(kind)) return `/contribution/${encodeURIComponent(id)}`;
  return book ? `/book/${encodeURIComponent(book.id)}` : null;
}

const detailOf = ({ detail }: ContributionItem) =>
  (detail ?? {}) as { list?: string; tag?: string; field?: string };

export const isAboutList = (item: ContributionItem): boolean => !!detailOf(item).list;

/** What was given, in one line. */
export function subLine(t: UiStrings, { item, count }: ContributionRow): string {
  const { list, tag, field } = detailOf(item);
  const isList = item.kind === 'app_feedback' && !!list;
  // Parts that don't apply are falsy and get filtered out. With a count of 3 the field is left
  // out, as it describes just the first item, and the batch count is shown instead.
  return [
    ...(isList
      ? [t.contrib.itemTitle.report, t.listReport.cardHead(list)]
      : [kindTitle(t, item.kind)]),
    tag && (isContentTag(tag) ? t.contentTags[tag] : tag),
    field && count === 1 && textOr(t.reportModal.fields, field),
    count > 1 && t.contrib.batchCount(count),
    item.is_first && t.contrib.first,
    item.created_at && t.shortDate(item.created_at),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** Why a contribution doesn't count, or no longer does; empty if there is nothing to say. */
export function noteOf({ contrib }: UiStrings, { status, reason }: ContributionItem): string {
  // A reason without words gives an empty note here, not the bare code as in textOr.
  if (!reason || status === 'effective' || !Object.hasOwn(contrib.reasons, reason)) return '';
  return contrib.reasons[reason as keyof typeof contrib.reasons];
}
