import { createContext, use } from 'react';

import { type AccessRecord } from '@/api/access';
import { type BookInsight } from '@/lib/insight';
import { useSignal } from '@/lib/signal';
import { type LocationChooser } from '@/places/use-location-chooser';
import { type UiStrings } from '@/strings';
import { useFrozen } from '@/ui/capsule';
import { type OptionSheetSpec } from '@/ui/option-sheet';

import { type BookParams } from './params';
import { type BookFlags, type BookAnswers, type ServiceOffers } from './flags';
import { type BookFacts } from './load-book';
import { type RemoteFacts } from './remote-facts';
import { type SheetName, type SheetNeeds, type Sheets } from './sheets';
import { type BookWork } from './use-work';

/** What a tap does. */
export type BookAction<A extends unknown[] = []> = (
  page: LivePage,
  ...args: A
) => Promise<unknown> | void;

/** The one state of the page: what the phone, the service and the work in the background say. */
export interface BookPage
  extends BookFacts, RemoteFacts, BookWork, BookAnswers, ServiceOffers, BookFlags {
  /** Under which the phone knows the book now. */
  id: string;
  /** Pages were photographed and read before. */
  pagesShotBefore: boolean;
  /** The evaluation in the language of the app. */
  insight: BookInsight | null;
  access: AccessRecord;
  params: BookParams;
  t: UiStrings;
  uiLang: string;
  sheets: Sheets;
  ask: (question: OptionSheetSpec) => void;
  /** Runs an action with the page as it is by then, once at a time; a failure becomes a notice. */
  run: <A extends unknown[]>(action: BookAction<A>, ...args: A) => void;
  /** Reads the phone's data again. What changes the family's data does so by itself. */
  reload: () => void;
  scrollTo: (y: number) => void;
  /** Scrolls to the ruler of ages, which tells where it stands in the evaluation. */
  showAges: () => void;
  noteAgesAt: (y: number) => void;
  /** Draws the eye to the row that tells where the book stands. */
  flashPlace: () => void;
  placeFlash: number;
}

/**
 * The page as an action finds it. Whether it is still there decides about what is shown; what the
 * user has asked for is written all the same, unless the family has changed.
 */
export interface LivePage extends BookPage {
  /** False once the user has gone on or back, or the family has changed. */
  isOpen: () => boolean;
  /**
   * For what opens after a wait, when no finger asks for it any more: waits until nothing else lies
   * over the page, where something may be typed. False when the page isn't open by then.
   */
  isFree: () => Promise<boolean>;
  chooser: LocationChooser;
}

/** Opens what no finger has asked for just now. */
export const openLate =
  (open: () => void): BookAction =>
  async ({ isFree }) => {
    if (await isFree()) open();
  };

export const BookPageContext = createContext<BookPage | null>(null);

export const useBookPage = (): BookPage => use(BookPageContext)!;

/** For a sheet of the page: what it was opened for stays while it leaves. */
export function useSheet<N extends SheetName>(name: N) {
  const { sheets } = useBookPage();
  const opened = useSignal(sheets.opened);
  const visible = opened?.name === name;
  const own = useFrozen(opened, !visible);
  const close = (then?: () => void) => sheets.close(then, own?.n);
  return { visible, need: own?.need as SheetNeeds[N], close };
}
