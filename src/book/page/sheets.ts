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
  /** A log that was made elsewhere, to be completed. */
  fillLog: string;
  abilityHelp: null;
  /** Where the data of other families come from. */
  ageData: null;
  /** How the ages are found. */
  ageRule: null;
  contentNote: null;
  crop: CropRequest;
  coverWhy: CoverWhyRequest;
  /** Begins with the right values where somebody comes to type them. */
  report: 'propose' | undefined;
  /** The family's report that is still open, if there is one. */
  volumeReport: { pending: VolumeReport | null };
  volumeList: VolumeListRequest;
  setIsbn: null;
  isbnToVolume: null;
  name: null;
  shelveSeries: null;
  /** Photographs pages, or the list of volumes on a box. */
  shots: { purpose: 'pages' | 'first' | 'identify' | 'catalog'; box?: boolean };
  feelings: null;
  reaction: { logId: string; initial: ReactionLog | null };
  share: null;
  copy: null;
  /** Where it stands, on the photo. */
  place: null;
  volumes: null;
  pickVolume: { reads: VolumeReads };
  notes: null;
  plan: null;
  /** None: a new one. */
  note: FamilyNote | null;
  lists: null;
  decline: null;
  lender: null;
  shelfAsk: {
    request: Omit<ShelfAskRequest, 'n' | 'bookId'>;
    then?: (outcome: ShelfAskOutcome) => void;
  };
  /** Whether the volumes that the family has never had are ticked. */
  shelveSet: { preselectRest: boolean };
}

export type SheetName = keyof SheetNeeds;

type NeedOf<N extends SheetName> = SheetNeeds[N] extends null
  ? []
  : undefined extends SheetNeeds[N]
    ? [need?: SheetNeeds[N]]
    : [need: SheetNeeds[N]];

export interface OpenedSheet {
  name: SheetName;
  need: unknown;
  /** Counts the openings. */
  n: number;
}

/** How long a page takes to come back into view. */
export const PAGE_COMES_MS = 420;

/** One sheet at a time; what is to follow it waits until it is gone. */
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
    /** For what comes while the sheet is open; without a need it closes. */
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
    /** What was sent from a sheet may be done when the next one is open: `of` names the opening. */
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
