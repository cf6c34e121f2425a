import { notify } from '@/capsule';
import { retirePlaceholderBook } from '@/jobs/placeholder-books';
import { findScanDraft, removeScanDraft } from '@/jobs/scan-drafts';
import { PENDING_TITLE } from '@/lib/book-title';
import { currentStrings } from '@/strings';

import { endQuestion } from '../barcode/unknown-scan';
import { removeShot } from '../visit/queue';
import { type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';

/**
 * From now on no cover photo of this visit is meant to identify the placeholder, not even one that
 * was taken to do so.
 */
function forgetPlaceholder(visit: Visit, placeholder: string): void {
  if (placeholder === visit.retire) visit.isRetireOpen = false;
  const { shots, placeholder: next } = visit.get();
  visit.put({
    placeholder: next === placeholder ? null : next,
    shots: shots.map((shot) =>
      shot.placeholderId === placeholder ? { ...shot, placeholderId: null } : shot,
    ),
  });
}

/**
 * A scan's placeholder turns out to be the book `bookId`, which takes its place. With `keep`, the
 * placeholder has itself become that book, and stays.
 */
export async function settlePlaceholder(
  visit: Visit,
  shot: ScanShot | null,
  placeholderId: string | null,
  bookId: string,
  { keep = false } = {},
): Promise<void> {
  if (!placeholderId) return;
  const placeholder = visit.idNow(placeholderId);
  forgetPlaceholder(visit, placeholder);
  endQuestion(visit, placeholder);
  const { shots, sought } = visit.get();
  visit.put({ sought: sought.filter(({ bookId: of }) => of !== placeholder) });
  const scan = shots.find(
    ({ kind, status, bookId: of }) => kind === 'scan' && status !== 'done' && of === placeholder,
  );
  if (scan && scan.id !== shot?.id) removeShot(visit, scan.id);
  if (!keep) await retirePlaceholderBook(placeholder, visit.idNow(bookId));
}

/**
 * The page may have been opened from a card in the inbox, to scan its book again. If that has found
 * another book, the card goes.
 */
export async function settleDraftReplacement(
  visit: Visit,
  bookId: string,
  title: string,
): Promise<void> {
  const draftId = visit.replaceDraft;
  if (!draftId) return;
  const draft = await visit.guard(findScanDraft(draftId));
  if (draft?.bookId === bookId) return;
  visit.replaceDraft = null;
  if (visit.retire) forgetPlaceholder(visit, visit.retire);
  if (!draft) return;
  await removeScanDraft(draftId);
  const { capsule: t } = currentStrings();
  const isNamed = title !== PENDING_TITLE;
  notify(isNamed ? t.draftReplaced(title) : t.draftReplacedPending, {
    detail: isNamed ? t.draftReplacedDetail : t.draftReplacedPendingDetail,
    tone: 'success',
    route: `/book/${bookId}`,
  });
}
