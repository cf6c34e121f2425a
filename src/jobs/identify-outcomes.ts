import { currentStrings, type UiStrings } from '@/strings';
import { serviceOffers } from '@/sync/service-offers';

import { deliverReceipt, type Receipt } from './receipts';
import { whileLacking } from './settled-entries';

type Says = (t: UiStrings, title: string, isChild: boolean) => Omit<Receipt, 'route'>;

/** A cover helps only where somebody reads it. */
const nameIt = (byCover: string, byHand: string) =>
  serviceOffers().readsPhotos ? byCover : byHand;

/** In the order in which they are told. */
const SAYS = {
  found: ({ capsule }, title) => ({
    title: capsule.identifyFound(title),
    tone: 'success',
    detail: capsule.identifyFoundDetail,
    group: 'identify-found',
    mergeLabel: capsule.identifyFoundMany,
  }),
  miss: ({ capsule, byHand }, _, isChild) => ({
    title: capsule.identifyMiss,
    detail: nameIt(
      capsule.identifyMissDetail,
      isChild ? byHand.unknownForChild : byHand.missDetail,
    ),
    group: 'identify-miss',
    mergeLabel: capsule.identifyMissMany,
  }),
  failed: ({ capsule, byHand }, _, isChild) => ({
    title: capsule.identifyFailed,
    detail: nameIt(
      capsule.identifyFailedDetail,
      isChild ? byHand.unknownForChild : byHand.failedDetail,
    ),
    group: 'identify-failed',
    mergeLabel: capsule.identifyFailedMany,
  }),
  analyzed: ({ capsule, analysisWatch }, title) => ({
    title: analysisWatch.title(title),
    tone: 'success',
    detail: capsule.analyzeDoneDetail,
    group: 'analyze-done',
    mergeLabel: capsule.analyzeDoneMany,
  }),
  unclear: ({ capsule, analysisWatch, contentNotes }, title) => ({
    title: analysisWatch.title(title),
    detail: contentNotes.unknownThin,
    group: 'analyze-done',
    mergeLabel: capsule.analyzeDoneMany,
  }),
  analysisFailed: ({ capsule }, title) => ({
    title: capsule.analyzeFailed(title),
    tone: 'error',
    detail: capsule.analyzeFailedDetail,
    group: 'analyze-failed',
    mergeLabel: capsule.analyzeFailedMany,
  }),
  // The service goes on by itself once its model is back.
  later: ({ analysisWatch }, title) => ({
    title: analysisWatch.gaveUp(title),
    detail: analysisWatch.laterDetail,
  }),
  adult: ({ capsule, analysisWatch }, title) => ({
    title: analysisWatch.adult(title),
    detail: analysisWatch.adultDetail,
    group: 'analyze-adult',
    mergeLabel: capsule.analyzeAdultMany,
  }),
  restricted: ({ capsule, analysisWatch }) => ({
    title: analysisWatch.restricted,
    detail: analysisWatch.restrictedDetail,
    group: 'analyze-restricted',
    mergeLabel: capsule.analyzeRestrictedMany,
  }),
  gaveUp: ({ analysisWatch }, title) => ({
    title: analysisWatch.gaveUp(title),
    detail: analysisWatch.gaveUpDetail,
  }),
} satisfies Record<string, Says>;

export interface IdentifyOutcome {
  kind: keyof typeof SAYS;
  bookId: string;
  title: string;
  /** Of a book without a title: nothing else tells one of them from the others. */
  isbn?: string | null;
}

const WITHOUT_EVALUATION: string[] = ['later', 'gaveUp', 'analysisFailed'];

/** None for what stays true. */
function refOf({ kind, title, bookId }: IdentifyOutcome): string | null {
  if (!title) return whileLacking('nameless', bookId);
  return WITHOUT_EVALUATION.includes(kind) ? whileLacking('unjudged', bookId) : null;
}

let scanners = 0;

/**
 * An open scanner asks for the names of its books itself: a notice would lie over the button of whoever types
 * one, and one about an earlier book be taken for the one in hand. What it returns ends that.
 */
export function asksForNames(): () => void {
  scanners += 1;
  return () => void (scanners -= 1);
}

export function tellIdentifyOutcomes(outcomes: IdentifyOutcome[], isChild: boolean): void {
  const t = currentStrings();
  for (const [kind, say] of Object.entries<Says>(SAYS)) {
    for (const outcome of outcomes.filter((one) => one.kind === kind)) {
      const { bookId, title, isbn } = outcome;
      const silent = !title && scanners > 0;
      const said = say(t, title, isChild);
      const detail = isbn ? `${t.nameScan.isbn(isbn)} · ${said.detail}` : said.detail;
      const about = { route: `/book/${bookId}`, ref: refOf(outcome) };
      void deliverReceipt({ ...said, detail, ...about, silent });
    }
  }
}
