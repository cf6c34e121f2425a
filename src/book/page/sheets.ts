import { type VolumeReport } from '@/api/catalogue-sets';
import { signal } from '@/lib/signal';
import { type VolumeReads } from '@/log/volumes/volume-names';
import { type ShelfAskOutcome, type ShelfAskRequest } from '@/shelf/asks/shelf-ask-flow';
import { type FamilyNote } from '@/store/family-notes';
import { type ReactionLog } from '@/store/reactions';

import { type CoverWhyRequest, type CropRequest } from '../cover/cover-requests';
import { type VolumeListRequest } from './volume-list-request';

/** Every sheet that can lie over the page, and what it has to know when it opens. */
export interface SheetNeeds {
  records: null;
  log: null;
  /** The id of a reading log that still lacks its minutes. */
  fillLog: string;
  abilityHelp: null;
  /** Explains where the data of other families come from. */
  ageData: null;
  /** Explains how the ages are found. */
  ageRule: null;
  contentNote: null;
  crop: CropRequest;
  coverWhy: CoverWhyRequest;
  /** With `propose`, the report begins with the form for the right values. */
  report: 'propose' | undefined;
  /** The family's report that is still open, if there is one. */
  volumeReport: { pending: VolumeReport | null };
  volumeList: VolumeListRequest;
  setIsbn: null;
  isbnToVolume: null;
  name: null;
  shelveSeries: null;
  /**
   * What to photograph: pages for an evaluation (the book's `first` one, or a better one), a
   * nameless book to identify, or a list of volumes; with `box`, the one on the back of a set's
   * box.
   */
  shots: { purpose: 'pages' | 'first' | 'identify' | 'catalog'; box?: boolean };
  feelings: null;
  reaction: { logId: string; initial: ReactionLog | null };
  share: null;
  copy: null;
  /** The photo that shows where the book stands. */
  place: null;
  volumes: null;
  pickVolume: { reads: VolumeReads };
  notes: null;
  plan: null;
  /** Null for a new note. */
  note: FamilyNote | null;
  lists: null;
  decline: null;
  lender: null;
  shelfAsk: {
    request: Omit<ShelfAskRequest, 'n' | 'bookId'>;
    then?: (outcome: ShelfAskOutcome) => void;
  };
  /** `preselectRest` ticks the volumes that the family has never had. */
  shelveSet: { preselectRest: boolean };
}

export type SheetName = keyof SheetNeeds;

type NeedOf<N extends SheetName> = SheetNeeds[N] extends null
  ? []
  : undefined extends SheetNeeds[N]
    ? [need?: SheetNeeds[N]]
    : [need: SheetNeeds[N]];

interface OpenedSheet {
  name: SheetName;
  need: unknown;
  /** The number of this opening, which tells it from later openings of the same sheet. */
  n: number;
}

/** How long a page takes to come back into view. */
export const PAGE_COMES_MS = 420;

/**
 * The sheets of a page, one open at a time. What should follow a sheet waits until it has closed.
 */
export function createSheets() {
  const opened = signal<OpenedSheet | null>(null);
  let next: { after: SheetName; run: () => void } | null = null;
  let openings = 0;
  let waiting: (() => void) | null = null;

  function open<N extends SheetName>(name: N, ...[need]: NeedOf<N>): number {
    next = null;
    openings += 1;
    opened.set({ name, need, n: openings });
    return openings;
  }
  return {
    opened,
    open,
    /** Gives an open sheet data that came later. Null closes it. */
    change<N extends SheetName>(opening: number, need: SheetNeeds[N] | null) {
      const sheet = opened.get();
      if (sheet?.n === opening) opened.set(need && { ...sheet, need });
    },
    /** For a sheet that leads to another page: it opens again when the user is back. */
    openOnReturn<N extends SheetName>(name: N, ...need: NeedOf<N>) {
      waiting = () => open(name, ...need);
    },
    comeBack() {
      if (waiting) setTimeout(waiting, PAGE_COMES_MS);
      waiting = null;
    },
    /**
     * `of` is the number of the opening to close. Work that a sheet has begun may end when another
     * sheet is open, which has to stay.
     */
    close(then?: () => void, of = opened.get()?.n) {
      const sheet = opened.get();
      if (sheet?.n !== of) return;
      next = sheet && then ? { after: sheet.name, run: then } : null;
      opened.set(null);
    },
    closed(name: SheetName) {
      if (next?.after !== name) return;
      const { run } = next;
      next = null;
      run();
    },
  };
}

export type Sheets = ReturnType<typeof createSheets>;
