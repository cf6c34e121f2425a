import { dropInboxByRef, getCapsuleState } from '@/capsule';
import { getBookTitles } from '@/store/books';
import { currentStrings, type UiStrings } from '@/strings';
import { bookIdNow } from '@/sync';
import { serviceOffers } from '@/sync/service-offers';

import { onSynced } from './on-synced';
import { deliverReceipt, type Receipt } from './receipts';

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
}

/** Before the id of a book that somebody is asked to name. */
const NAMELESS = 'nameless:';

export function tellIdentifyOutcomes(outcomes: IdentifyOutcome[], isChild: boolean): void {
  const t = currentStrings();
  for (const [kind, say] of Object.entries<Says>(SAYS)) {
    for (const { title, bookId } of outcomes.filter((outcome) => outcome.kind === kind)) {
      const ref = title ? null : NAMELESS + bookId;
      void deliverReceipt({ ...say(t, title, isChild), route: `/book/${bookId}`, ref });
    }
  }
}

/** Once a book has its name, by whatever way, nobody is asked for it any more. */
async function dropNamed(): Promise<void> {
  const refs = getCapsuleState().inbox.flatMap(({ ref }) => (ref?.startsWith(NAMELESS) ? ref : []));
  const idOf = (ref: string) => bookIdNow(ref.slice(NAMELESS.length));
  const titles = await getBookTitles(refs.map(idOf));
  await dropInboxByRef(refs.filter((ref) => titles.has(idOf(ref))));
}
onSynced(() => void dropNamed().catch(() => undefined));
