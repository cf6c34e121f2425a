import { currentStrings, type UiStrings } from '@/strings';
import { serviceOffers } from '@/sync/service-offers';

import { adultDetail } from './analysis-outcomes';
import { deliverReceipt, type Receipt } from './receipts';
import { whileLacking } from './settled-entries';

type Says = (
  t: UiStrings,
  title: string,
  isChild: boolean,
  of: IdentifyOutcome,
) => Omit<Receipt, 'route'>;

/** Where the service can't read photos, the notice asks for the title instead of a cover photo. */
const nameIt = (of: IdentifyOutcome, byCover: string, byHand: string) =>
  serviceOffers(of).readsPhotos ? byCover : byHand;

/** The notice for each outcome, in the order in which they are told. */
const SAYS = {
  found: ({ capsule }, title) => ({
    title: capsule.identifyFound(title),
    tone: 'success',
    detail: capsule.identifyFoundDetail,
    group: 'identify-found',
    mergeLabel: capsule.identifyFoundMany,
  }),
  miss: ({ capsule, byHand }, _, isChild, of) => ({
    title: capsule.identifyMiss,
    detail: nameIt(
      of,
      capsule.identifyMissDetail,
      isChild ? byHand.unknownForChild : byHand.missDetail,
    ),
    group: 'identify-miss',
    mergeLabel: capsule.identifyMissMany,
  }),
  failed: ({ capsule, byHand }, _, isChild, of) => ({
    title: capsule.identifyFailed,
    detail: nameIt(
      of,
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
  unclear: ({ capsule, common, contentNotes }, title) => ({
    title: common.bookTitle(title),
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
  // There is no evaluation, but the service may still make one by itself.
  later: ({ analysisWatch }, title) => ({
    title: analysisWatch.gaveUp(title),
    detail: analysisWatch.laterDetail,
  }),
  adult: ({ capsule, analysisWatch }, title) => ({
    title: analysisWatch.adult(title),
    detail: adultDetail(),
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
  /** The barcode of a book without a title, which tells it from other nameless ones. */
  isbn?: string | null;
}

const WITHOUT_EVALUATION: string[] = ['later', 'gaveUp', 'analysisFailed'];

/**
 * The `ref` with which a notice leaves the inbox once the book has got the title or evaluation that
 * it lacked. Null for notices about anything else, which stay true.
 */
function refOf({ kind, title, bookId }: IdentifyOutcome): string | null {
  if (!title) return whileLacking('nameless', bookId);
  return WITHOUT_EVALUATION.includes(kind) ? whileLacking('unjudged', bookId) : null;
}

let scanners = 0;

/**
 * For an open scanner, which asks for missing names itself. Until the returned function is called,
 * notices about nameless books only go to the inbox: over the scanner they would cover the button
 * while the user types a title, or seem to be about the book in hand.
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
      const said = say(t, title, isChild, outcome);
      const detail = isbn ? `${t.nameScan.isbn(isbn)} · ${said.detail}` : said.detail;
      const about = { route: `/book/${bookId}`, ref: refOf(outcome) };
      void deliverReceipt({ ...said, detail, ...about, silent });
    }
  }
}
