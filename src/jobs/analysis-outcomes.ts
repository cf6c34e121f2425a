/*
 * Turns the end of a watched evaluation into a notice in the user's language and delivers it.
 * `tellAnalysisOutcome` has `describe` choose the texts by kind, and for a finished evaluation
 * `describeAges` compares the listening ages with the current child. The entry's note and the
 * route to the book's page are added last.
 */
import { type CatalogueBook } from '@/api/books';
import { ageFit, formatAge, getCurrentChild } from '@/api/current-child';
import { normalizeInsight } from '@/lib/insight';
import { isOnShelf } from '@/store/shelf';
import { currentStrings, currentUiLang } from '@/strings';
import { serviceOffers } from '@/sync/service-offers';

import { aiErrorText } from './ai-errors';
import { deliverReceipt, type Receipt } from './receipts';
import { dropSettled, whileLacking } from './settled-entries';

export interface AnalysisOutcome {
  /**
   * In `check` of analysis-watch.ts, `later` stands for the status `unknown` when the user asked
   * for the evaluation, and `gaveUp` for more than ten minutes without a finished one. A refused
   * answer has no book and can end only as `gaveUp`.
   */
  kind: 'ready' | 'failed' | 'later' | 'adult' | 'restricted' | 'gaveUp';
  entry: { title: string; note?: string };
  bookId: string;
  /** The book as the service sent it; null when the service refuses to send it. */
  book: CatalogueBook | null;
}

/** For which ages the book is, and whether the current child is of that age. */
async function describeAges(book: CatalogueBook): Promise<string> {
  const { analysisWatch } = currentStrings();
  const ages = normalizeInsight(book.insight)?.listen_age;
  if (!ages) return analysisWatch.ready;
  const suits = analysisWatch.listen(ages.min, ages.max);
  const child = await getCurrentChild().catch(() => null);
  if (!child) return suits;
  const fit = ageFit(child, ages.min, ages.max);
  if (fit === 'unknown') return suits;
  const age = formatAge(child.birthday, currentUiLang()) ?? '';
  const isAtHome = fit === 'young' && (await isOnShelf(book.id));
  // `fit` serves as a key here, so each result of `ageFit` except `unknown` needs a text of that
  // name that takes the child's name and age.
  return suits + analysisWatch[isAtHome ? 'youngAtHome' : fit](child.name, age);
}

/** Offers to evaluate a book for adults all the same, where the service can do that. */
export const adultDetail = (): string | null =>
  serviceOffers().evaluates ? currentStrings().analysisWatch.adultDetail : null;

async function describe({ kind, entry, book }: AnalysisOutcome): Promise<Receipt> {
  const t = currentStrings();
  const { analysisWatch: says } = t;
  // The title may have been corrected since the evaluation was asked for.
  const title = book?.title ?? entry.title;
  switch (kind) {
    case 'ready':
      // The `!` relies on `check`, which reports `ready` only when it has a book. Without evidence
      // the notice gives no ages and has no success tone.
      if (normalizeInsight(book!.insight)?.evidence_level === 'none') {
        return { title: t.common.bookTitle(title), detail: t.contentNotes.unknownThin };
      }
      return {
        title: says.title(title),
        detail: await describeAges(book!),
        tone: 'success',
      };
    case 'failed': {
      const reason = book?.ai_error ? aiErrorText(book.ai_error, t) : t.aiErrors.generic;
      return { title: says.failed(title), detail: says.failedDetail(reason), tone: 'error' };
    }
    case 'later':
      return { title: says.gaveUp(title), detail: says.laterDetail };
    case 'adult':
      return { title: says.adult(title), detail: adultDetail() };
    case 'restricted':
      return { title: says.restricted, detail: says.restrictedDetail };
    case 'gaveUp':
      return { title: says.gaveUp(title), detail: says.gaveUpDetail };
  }
}

export async function tellAnalysisOutcome(outcome: AnalysisOutcome): Promise<void> {
  const { kind, bookId, entry } = outcome;
  const receipt = await describe(outcome);
  // Either part may be absent, as `adultDetail` can return null. Filtering keeps a lone note from
  // starting with a separator.
  const detail = [receipt.detail, entry.note].filter(Boolean).join(' · ');
  // `adult` and `restricted` are answers in themselves, so their notices get no `ref`.
  const lacks = ['failed', 'later', 'gaveUp'].includes(kind);
  const ref = lacks ? whileLacking('unjudged', bookId) : null;
  await deliverReceipt({ ...receipt, detail, route: `/book/${bookId}`, ref });
  if (kind === 'ready') await dropSettled();
}
