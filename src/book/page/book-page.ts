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

/** What a tap on the page does. */
export type BookAction<A extends unknown[] = []> = (
  page: LivePage,
  ...args: A
) => Promise<unknown> | void;

/** The page's whole state, from the phone, the service and the work in the background. */
export interface BookPage
  extends BookFacts, RemoteFacts, BookWork, BookAnswers, ServiceOffers, BookFlags {
  /** The id under which the phone knows the book now; a sync may change it. */
  id: string;
  /** The service has already read photographed pages of this book. */
  pagesShotBefore: boolean;
  /** The evaluation in the language of the app. */
  insight: BookInsight | null;
  access: AccessRecord;
  params: BookParams;
  t: UiStrings;
  uiLang: string;
  sheets: Sheets;
  ask: (question: OptionSheetSpec) => void;
  /**
   * Runs an action with the newest state of the page, unless the same action is still running. If
   * it fails, the user gets a notice.
   */
  run: <A extends unknown[]>(action: BookAction<A>, ...args: A) => void;
  /**
   * Reads the phone's data again. The page does this by itself after changes of the family's data,
   * but not after changes of marks or photos that only this phone keeps.
   */
  reload: () => void;
  scrollTo: (y: number) => void;
  /** Scrolls to the ruler of ages, whose place in the evaluation `noteAgesAt` has noted. */
  showAges: () => void;
  noteAgesAt: (y: number) => void;
  /** Makes the row flash that tells where the book stands. */
  flashPlace: () => void;
  placeFlash: number;
}

/**
 * The page as an action gets it. If the user has left the page meanwhile, the action shows nothing
 * more, but it still writes what the user has asked for, unless the family has changed.
 */
export interface LivePage extends BookPage {
  /** False once the user has gone on or back, or the family has changed. */
  isOpen: () => boolean;
  /**
   * For a sheet that opens after a wait, without a tap just before it: waits until nothing else
   * lies over the page, since the user may be typing there. False if the page isn't open any more.
   */
  isFree: () => Promise<boolean>;
  chooser: LocationChooser;
}

/** Opens something without a tap just before it, once nothing else lies over the page. */
export const openLate =
  (open: () => void): BookAction =>
  async ({ isFree }) => {
    if (await isFree()) open();
  };

export const BookPageContext = createContext<BookPage | null>(null);

export const useBookPage = (): BookPage => use(BookPageContext)!;

/**
 * The state of one of the page's sheets. When the sheet closes, its `need` stays, so that the
 * content doesn't change while it slides away.
 */
export function useSheet<N extends SheetName>(name: N) {
  const { sheets } = useBookPage();
  const opened = useSignal(sheets.opened);
  const visible = opened?.name === name;
  const own = useFrozen(opened, !visible);
  const close = (then?: () => void) => sheets.close(then, own?.n);
  return { visible, need: own?.need as SheetNeeds[N], close };
}
