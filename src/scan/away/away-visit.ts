import { matchCover } from '@/api/scanning';
import { notify } from '@/capsule';
import { type Signal, signal } from '@/lib/signal';
import { feelLightImpact, feelSuccess, feelWarning } from '@/platform/haptics';
import { type PhotoOrigin } from '@/platform/picker';
import {
  type AwayUndo,
  getAwayState,
  markAwayUndoable,
  shelfPresence,
  undoAway,
} from '@/store/away';
import { type Book, getBook } from '@/store/books';
import { newId } from '@/store/db';
import { listBorrowedFrom, listLenders } from '@/store/lenders';
import { findBooksByScannedIsbn } from '@/store/scanned-books';
import { type ShelfBook } from '@/store/shelf-books';
import { currentStrings } from '@/strings';
import { shownTitle } from '@/strings/shown-title';
import { sync } from '@/sync';

import { type CameraPage, NO_VIEWS, type PageViews } from '../camera/camera-page';
import { type BannerContent } from '../camera/scan-banner';
import { takeCovers } from '../camera/take-photo';
import { showBanner, tellFailure, whileBusy } from '../camera/tell';

/** What has happened to the books. */
export type Leaving = 'returned' | 'given';

/** One book that this visit has taken off the shelf. `snap` undoes that, also for a set's books. */
export interface AwayMark {
  key: string;
  bookId: string;
  title: string;
  cover: string | null;
  /** Where it went. */
  sub: string;
  lenderId: string | null;
  lenderName: string | null;
  snap: AwayUndo;
}

/** A lender, with the borrowed books that are still at home. */
export interface ReturnLane {
  lender: { id: string; name: string };
  rest: ShelfBook[];
}

export interface AwayState {
  reason: Leaving | null;
  capture: 'barcode' | 'cover';
  /** Newest first. */
  marks: AwayMark[];
  lanes: ReturnLane[];
  banner: BannerContent | null;
  busy: string | null;
}

/** One visit of the page that takes books off the shelf. */
export interface AwayVisit extends CameraPage {
  state: Signal<AwayState>;
  get: () => AwayState;
  put: (change: Partial<AwayState>) => void;
  /** The book that was put back on the shelf last. It isn't taken off again while in view. */
  takenBack: string | null;
}

export type FoundBook = Pick<Book, 'id' | 'title' | 'author' | 'cover_url' | 'kind'>;

const MISS_MS = 3500;

export function openAwayVisit(reason: string | undefined): AwayVisit {
  const state = signal<AwayState>({
    reason: reason === 'returned' || reason === 'given' ? reason : null,
    capture: 'barcode',
    marks: [],
    lanes: [],
    banner: null,
    busy: null,
  });
  return {
    state,
    get: state.get,
    put: (change) => state.set({ ...state.get(), ...change }),
    takenBack: null,
    bannerTimer: undefined,
    waitingNotices: [],
    views: NO_VIEWS,
    isCapturing: false,
  };
}

/** Starts the visit once its page is drawn. The returned function ends the timer of its banner. */
export function openViews(visit: AwayVisit, views: PageViews): () => void {
  visit.views = views;
  loadLanes(visit).catch(() => visit.put({ lanes: [] }));
  return () => clearTimeout(visit.bannerTimer);
}

/** Loads the lenders whose books are at home now. */
async function loadLanes(visit: AwayVisit): Promise<void> {
  const lenders = await listLenders();
  const lanes = lenders.filter(({ at_home: count }) => count > 0);
  visit.put({ lanes: lanes.map(({ id, name }) => ({ lender: { id, name }, rest: [] })) });
  await refreshLanes(visit);
}

async function refreshLanes(visit: AwayVisit): Promise<void> {
  const lanes: ReturnLane[] = [];
  for (const { lender } of visit.get().lanes) {
    lanes.push({ lender, rest: await listBorrowedFrom(lender.id) });
  }
  visit.put({ lanes });
}

/** Takes a book off the shelf; `quiet` shows no banner, for many books in a row. */
export async function takeAway(
  visit: AwayVisit,
  { id, title, cover_url: cover, kind }: FoundBook,
  { quiet = false } = {},
): Promise<void> {
  const { reason } = visit.get();
  if (!reason) return;
  const t = currentStrings();
  const snap = await markAwayUndoable(id, reason);
  if (snap.length === 0) {
    if (!quiet) showBanner(visit, t.awayBatch.alreadyAway);
    return;
  }
  const away = reason === 'returned' ? await getAwayState(id).catch(() => null) : null;
  const lender = away?.lender ?? null;
  const returned = lender?.name ? t.awayBatch.returnedTo(lender.name) : t.awayReasonReturned;
  const mark: AwayMark = {
    key: newId(),
    bookId: id,
    title,
    cover,
    sub: reason === 'given' ? t.awayReasonGiven : returned,
    lenderId: lender?.id ?? null,
    lenderName: lender?.name ?? null,
    snap,
  };
  visit.put({ marks: [mark, ...visit.get().marks] });
  if (!quiet) {
    feelSuccess();
    if (kind === 'set') showBanner(visit, t.awayBatch.setDone, MISS_MS);
  }
  if (lender) await refreshLanes(visit);
}

export async function takeBack(visit: AwayVisit, mark: AwayMark): Promise<void> {
  visit.takenBack = mark.bookId;
  try {
    await undoAway(mark.snap);
    visit.put({ marks: visit.get().marks.filter((other) => other !== mark) });
    showBanner(visit, currentStrings().awayBatch.undone(shownTitle(mark)));
    if (mark.lenderId) await refreshLanes(visit);
  } catch (error) {
    tellFailure(visit, error);
  }
}

/** Asks which of several books it is. */
export type AskWhich = (books: FoundBook[], how: { intro?: string; canSearch: boolean }) => void;

/**
 * Takes the book with this barcode off the shelf, or asks which one if there are several. A barcode
 * that has `stayed` in view takes off no more than one book, and after an undo none at all.
 */
export async function takeByIsbn(
  visit: AwayVisit,
  isbn: string,
  ask: AskWhich,
  stayed = false,
): Promise<void> {
  const { awayBatch: t } = currentStrings();
  const known = await findBooksByScannedIsbn(isbn);
  if (known.some(({ id }) => id === visit.takenBack)) {
    if (stayed) return;
    visit.takenBack = null;
  }
  const isHere = await Promise.all(
    known.map(({ id, kind, on_shelf: on }) => on || (kind === 'set' && shelfPresence(id))),
  );
  const isDone = known.some(({ id }) => visit.get().marks.some(({ bookId }) => bookId === id));
  const here = stayed && isDone ? [] : known.filter((_, at) => isHere[at]);
  const [one, another] = here;
  if (another) {
    feelLightImpact();
    ask(here, { intro: t.pickIntroIsbn, canSearch: false });
    return;
  }
  if (one) return takeAway(visit, one);
  feelWarning();
  if (isDone) {
    showBanner(visit, t.alreadyDone);
    return;
  }
  const states = await Promise.all(known.map(({ id }) => getAwayState(id).catch(() => null)));
  showBanner(visit, states.some(Boolean) ? t.alreadyAway : t.notOnShelf);
}

/** Gets a photo of a cover from the user, and looks for its book among those at home. */
export async function findByCover(
  visit: AwayVisit,
  from: PhotoOrigin,
  ask: AskWhich,
): Promise<void> {
  if (visit.get().busy) return;
  try {
    await takeCovers(visit, from, ({ base64 }) => matchOnShelf(visit, base64, ask));
  } catch (error) {
    tellFailure(visit, error);
  }
}

async function matchOnShelf(visit: AwayVisit, image: string, ask: AskWhich): Promise<void> {
  const { awayBatch: t } = currentStrings();
  const find = async () => {
    const { candidates } = await matchCover(image, { scope: 'shelf' });
    const ids = [...new Set(candidates.map(({ book_id: id }) => id))];
    const books = await Promise.all(
      ids.map(async (id) => ((await shelfPresence(id)) ? getBook(id).catch(() => null) : null)),
    );
    return books.filter((book) => book !== null);
  };
  try {
    const books = await whileBusy(visit, t.coverMatching, find());
    if (books.length > 0) {
      feelLightImpact();
      ask(books, { canSearch: true });
      return;
    }
    feelWarning();
    showBanner(visit, t.coverNone, MISS_MS);
  } catch (error) {
    feelWarning();
    tellFailure(visit, error, MISS_MS);
  }
}

/** Lenders of whom this visit has returned some books, but not all. */
export const leftBehind = ({ reason, marks, lanes }: AwayState): ReturnLane[] =>
  reason !== 'returned'
    ? []
    : lanes.filter(
        ({ lender, rest }) =>
          rest.length > 0 && marks.some(({ lenderId }) => lenderId === lender.id),
      );

/** Shows one notice for all the books that this visit has taken off the shelf. */
export function finishAway(visit: AwayVisit): void {
  const { marks, reason } = visit.get();
  if (marks.length === 0) return;
  const { awayBatch: t } = currentStrings();
  const [first] = marks;
  const wentTogether = marks.every(({ lenderName }) => lenderName === first!.lenderName);
  const lender = wentTogether ? first!.lenderName : null;
  const detail = reason === 'given' ? t.doneGiven : t.doneReturned(lender);
  notify(t.doneToast(marks.length), { detail, tone: 'success', route: '/(tabs)?filter=away' });
  void sync();
}
