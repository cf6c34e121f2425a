import { currentScopeEpoch, scopeGuard } from '@/lib/scope';
import { type Signal, signal } from '@/lib/signal';
import { type Shelf, type ShelfRow } from '@/store/shelf-undo';
import { onLocalBookRemapped } from '@/sync';

import { type CameraPage, NO_VIEWS } from '../camera/camera-page';
import { type BatchPlace } from '../places/batch-place';
import { type Opening, type ScanParams } from './params';
import { newState, type SheetName, type VisitState } from './state';
import { withNewIds } from './with-new-ids';

/**
 * One visit of the scan screen: what it knows, and what all of its steps share. It goes on after
 * the page has closed, until all work that it has begun has ended.
 */
export interface Visit
  extends CameraPage, Omit<Opening, 'mode' | 'capture' | 'access' | 'coverIsbn'> {
  params: ScanParams;
  state: Signal<VisitState>;
  get: () => VisitState;
  put: (change: Partial<VisitState>) => void;

  /** Whether the page is in front. */
  focused: boolean;
  /** What to do once the page is in front again. */
  onReturn: (() => void) | null;
  /** The page has closed, or is closing: nothing more is shown. */
  closing: boolean;
  /** The page closes as soon as what it has found is stored. */
  isStoring: boolean;
  /** Another page opens, and this one takes itself out of the stack. */
  leaving: boolean;
  /** Whether the family is still the one that the visit began with. */
  live: () => boolean;
  /** The inbox's card that the next scan replaces. */
  replaceDraft: string | null;
  /** The book in `retire` still waits for its name, which the next cover photo is to give. */
  isRetireOpen: boolean;
  /** The book in `retire`, once another one has taken its place. Its page leaves the stack, too. */
  replacedBook: string | null;
  /** Wraps a promise, and lets no answer through once the family has changed. */
  guard: ReturnType<typeof scopeGuard>;
  /** The id under which a book is known now. */
  idNow: (bookId: string) => string;
  /** What was begun and may still put books on the shelf. */
  underWay: Set<Promise<unknown>>;
  leaveTimer: ReturnType<typeof setTimeout> | undefined;
  /** What to call once a closing sheet is gone. */
  closings: Map<SheetName, () => void>;
  /** A system alert is open. */
  isAsking: boolean;
  /**
   * The barcodes that were handled and may still be in view, with the time when each was last seen;
   * the newest comes last. `locked`: one is being handled.
   */
  code: { handled: { isbn: string; at: number }[]; locked: boolean };
  /** The user was already asked where the batch goes, or doesn't have to be. */
  hasAskedPlace: boolean;
  /** Covers are being compared with the catalogue. */
  isWorkingOff: boolean;
  /** Scans of a batch are resolved one after another. */
  chain: Promise<unknown>;
  /** Where scanned books stood right before their last scan, or that they were away. */
  before: Map<string, ShelfRow>;
  /** The last scanned book, if this phone didn't know it, and how the shelf stood before. */
  newcomer: { bookId: string; shelf: Shelf } | null;
  /** When the page was opened, or last logged a reading for the day in `backfill`. */
  loggedAt: number;
  /** How many books of a set were seen on this visit, and the sets that were offered. */
  setsSeen: Map<string, number>;
  setsOffered: Set<string>;
  /** The set whose page is open over this one, and what was on the shelf before. */
  preview: {
    setId: string;
    title: string;
    before: ReadonlySet<string>;
    place: BatchPlace | null;
  } | null;
  /** Stops following books' new ids. Call it once the page has closed and its work is done. */
  end: () => void;
}

export function openVisit(opening: Opening, params: ScanParams = {}): Visit {
  const { retire, ...facts } = opening;
  const state = signal(newState({ ...facts, placeholder: retire, addTo: params.addTo ?? null }));
  const epoch = currentScopeEpoch();
  const renamed = new Map<string, string>();
  const idNow = (id: string): string => (renamed.has(id) ? idNow(renamed.get(id)!) : id);
  const visit: Visit = {
    ...opening,
    params,
    state,
    get: state.get,
    put: (change) => state.set({ ...state.get(), ...change }),
    views: NO_VIEWS,
    focused: true,
    onReturn: null,
    closing: false,
    isStoring: false,
    leaving: false,
    replaceDraft: params.replaceDraft || null,
    isRetireOpen: retire !== null,
    replacedBook: null,
    live: () => epoch === currentScopeEpoch(),
    guard: scopeGuard(),
    idNow,
    underWay: new Set(),
    bannerTimer: undefined,
    waitingNotices: [],
    leaveTimer: undefined,
    closings: new Map(),
    isAsking: false,
    code: { handled: [], locked: false },
    hasAskedPlace: Boolean(params.shoot || params.pick),
    isCapturing: false,
    isWorkingOff: false,
    chain: Promise.resolve(),
    before: new Map(),
    newcomer: null,
    loggedAt: Date.now(),
    setsSeen: new Map(),
    setsOffered: new Set(),
    preview: null,
    end: onLocalBookRemapped((pairs) => {
      for (const { from, to } of pairs) if (from !== to) renamed.set(from, to);
      state.set(withNewIds(state.get(), idNow));
      visit.before = withNewIds(visit.before, idNow);
      visit.newcomer = withNewIds(visit.newcomer, idNow);
      if (visit.retire) visit.retire = idNow(visit.retire);
    }),
  };
  return visit;
}

/** Makes work part of the visit, since it may still shelve books after the page has closed. */
export function inVisit<T>(visit: Visit, work: Promise<T>): Promise<T> {
  visit.underWay.add(work);
  const done = () => void visit.underWay.delete(work);
  work.then(done, done);
  return work;
}
