/*
 * Gathers the service's answers that decide what the book page may offer, such as photographing
 * pages or reporting volumes. Each question goes through `useAnswer` with its own condition, so
 * the service hears only those that fit the book and the user. A missing answer counts as a no.
 */
import { type AccessRecord, isGrownUp } from '@/api/access';
import { pageEvidenceEligible } from '@/api/book-photos';
import { fetchPendingVolumeReport, fetchSetHint } from '@/api/catalogue-sets';
import { resumePageEvidence } from '@/jobs/page-evidence';
import { isUnidentified } from '@/lib/book-title';
import { useLoad } from '@/lib/use-load';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';

import { type BookAnswers, type BookFlags, isBookCode, mayBeSet } from '../page/flags';
import { isThin } from '../page/is-thin';
import { type BookFacts } from '../page/load-book';
import { type BookWork } from '../page/use-work';

/** Asks the service, but only when `isAsked` is true. Without an answer, `data` is null. */
function useAnswer<T>(id: string, isAsked: boolean, ask: () => Promise<T>) {
  // The condition is part of the key, so a change from "b1:false" to "b1:true" loads anew. A
  // failed request also gives null, so the page can't tell it from a question that wasn't asked.
  const { data, reload } = useLoad<T | null>(
    () => (isAsked ? ask().catch(() => null) : Promise.resolve(null)),
    `${id}:${isAsked}`,
  );
  return { data: data ?? null, reload };
}

/**
 * Whether the service has already read photographed pages of the book. If it is still reading some,
 * the phone follows that work again.
 */
export function usePagesShotBefore(
  id: string,
  { book, readingPages }: BookFacts & BookWork,
  { canPageEvidence }: BookFlags,
  isReporting: boolean,
): boolean {
  const lacksEvidence = !book.insight || isThin(book.insight);
  // No question while pages are being read already, since asking may itself take up that work
  // again.
  const isAsked = canPageEvidence && !readingPages && (isReporting || lacksEvidence);
  return !!useAnswer(id, isAsked, () => resumePageEvidence(id, book.title)).data;
}

export function useBookAnswers(id: string, facts: BookFacts, access: AccessRecord): BookAnswers {
  const { book, onShelf } = facts;
  const isStranger = access.isGuest || access.isChild;
  const wantsPages = () => pageEvidenceEligible(id);
  const offShelf = useAnswer(
    id,
    isUnidentified(book) && !onShelf && isBookCode(book.isbn) && !isStranger,
    wantsPages,
  );
  // Unlike the question above, this one is also asked for a child; only guests are left out.
  const noIsbn = useAnswer(id, book.kind === 'single' && !book.isbn && !access.isGuest, wantsPages);
  const hint = useAnswer(id, mayBeSet(facts, access), () => fetchSetHint(id));
  const report = useAnswer(id, book.kind === 'set' && onShelf && isGrownUp(access), () =>
    fetchPendingVolumeReport(id),
  );
  // A report may be decided while the user is elsewhere. Only this answer is renewed on return.
  useReloadOnReturn(report.reload);
  return {
    offShelfEvidenceOk: !!offShelf.data,
    noIsbnEvidenceOk: !!noIsbn.data,
    setHint: hint.data,
    volumeReport: report.data,
    reloadVolumeReport: report.reload,
  };
}
