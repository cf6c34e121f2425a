import { type CoverCandidate, type CoverJobResult } from '@/api/scanning';
import { type IsbnCandidate } from '@/jobs/isbn-candidates';
import { type NotThisBook, type ScanMode } from '@/jobs/scan-drafts';
import { type WaitingScan } from '@/jobs/waiting-scans';
import { type Book } from '@/store/books';
import { type Child } from '@/store/children';
import { type Reaction } from '@/store/reactions';
import { type ReadingMode } from '@/store/reading-logs';
import { type OptionSheetSpec } from '@/ui/option-sheet';

import { type BannerContent } from '../camera/scan-banner';
import { type BatchPlace } from '../places/batch-place';
import { type SetOfferRow } from '../sets/set-offer-card';
import { type CoverText, type ScanShot } from './shot';

/** What the camera is there for just now. */
export type Capture = 'barcode' | 'cover' | 'location' | 'volume';

/** The book that the page has just told about. */
export interface LastResult {
  title: string;
  sub: string;
  bookId?: string;
  isbn?: string | null;
  wasNew?: boolean;
}

export const resultText = ({ title, sub }: LastResult): string => `${title} · ${sub}`;

/** The book on the check-in sheet, and what the sheet says about it. */
export interface CheckinConfirm {
  book: Book;
  readCount: number;
  isNew: boolean;
  /** False for a book that is read without being on the shelf. */
  isHome: boolean;
  /** The volumes of a set; empty for any other book. */
  volumes: Book[];
  scanIsbn: string | null;
  /** The earlier day that the reading is logged for; null for now. */
  day: Date | null;
}

/** What the user has said about the reading so far. */
export interface CheckinForm {
  picks: string[];
  recognizedId: string | null;
  /** Cover photos that were taken to find the volume, each with the volume that was recognised. */
  photos: { base64: string; volumeId: string | null }[];
  duration: number | null;
  mode: ReadingMode | null;
  reaction: Reaction | null;
  tags: string[];
}

export const EMPTY_FORM: CheckinForm = {
  picks: [],
  recognizedId: null,
  photos: [],
  duration: 10,
  mode: null,
  reaction: null,
  tags: [],
};

/** One barcode, several books. */
export interface SameIsbnState {
  isbn: string;
  candidates: IsbnCandidate[];
  mode: ScanMode;
  draftId?: string | null;
  /** Set when the user has turned down this book, and now chooses among the others. */
  others?: NotThisBook;
  place: BatchPlace | null;
  /** The stored scan that waits for the answer. If the app ends, the inbox asks instead. */
  scan?: WaitingScan;
}

export interface UnknownScan {
  book: Book | null;
  isbn: string | null;
}

/** The catalogue's books that a cover, or a typed title, may mean. */
export interface CoverMatches {
  shotId: string | null;
  extracted: CoverText | null;
  candidates: CoverCandidate[];
  typedTitle?: string | null;
}

/** The one book that the service has read off a cover. */
export interface DeepCandidate {
  shotId: string | null;
  book: Book;
  confidence: string | null;
  proposal: CoverJobResult['proposal'];
}

export interface LookupMatches {
  shotId: string;
  base64: string;
  photoUri: string | null;
  extracted: CoverText | null;
  candidates: CoverCandidate[];
  scanIsbn: string | null;
  notThis?: NotThisBook;
  /** Set once the photo was sent in as a possible cover of the book that was picked last. */
  sampleId?: string;
}

export interface LookupResult {
  taskId: string;
  jobId: string | null;
  photoUri: string | null;
  identified: CoverJobResult['identified'];
  bookId: string | null;
  /** Why no more books can be identified. */
  quota?: string | null;
  /** Why the photo could not be sent. */
  unsent?: string | null;
}

/** The book or the photo that a title is being typed for. */
export interface Naming {
  shotId: string | null;
  placeholderId: string | null;
  /** The scanned barcode that the title is for, when its book may not be filed yet. */
  isbn?: string | null;
  /** The ISBN that was typed just before. As long as its book has no name, the title is for it. */
  after?: string;
  /**
   * The id of that book, once it has got a name while the sheet was open. The title may be for it all
   * the same, or for the next book.
   */
  named?: string;
  /** Books that the user has turned down. */
  excluded: string[];
  notThis?: NotThisBook;
  /** Set when `notThis` is the right book, and the family has only mistyped its title. */
  mistyped?: { title: string; wasNew: boolean };
  /** Where the right book goes, unless the photo carries a place of its own. */
  place?: BatchPlace | null;
}

export interface Sheets {
  checkin: CheckinConfirm;
  sameIsbn: SameIsbnState;
  unknown: UnknownScan;
  matches: CoverMatches;
  candidate: DeepCandidate;
  lookupCands: LookupMatches;
  found: LookupResult;
  naming: Naming;
  options: OptionSheetSpec;
}
export type SheetName = keyof Sheets;
type OpenSheets = { [Name in SheetName]: Sheets[Name] | null };

export interface SetOffer {
  rows: SetOfferRow[];
  /** The book that was scanned just now. */
  volumeId: string;
  volumeTitle: string;
  /** Whether the user may answer that the family has only this book of the set. */
  alone: boolean;
  place: BatchPlace | null;
}

/** The bookcase that is open over the camera, with the spot or the photo that it shows first. */
interface SpotLayer {
  shelfId: string;
  spotId?: string | null;
  photoId?: string | null;
}

interface Pop {
  id: string;
  title: string;
  dx: number;
}

export interface VisitAccess {
  canLog: boolean;
  inventory: boolean;
  isChild: boolean;
}

/** All that one visit of the scan screen knows, in memory; `in-hand.ts` stores the covers. */
export interface VisitState {
  mode: ScanMode;
  access: VisitAccess;
  capture: Capture;
  children: readonly Child[];
  childId: string | null;

  banner: BannerContent | null;
  busy: string | null;
  pops: Pop[];
  last: LastResult | null;
  scanned: number;
  /** Scans whose books are still being looked up. */
  pending: number;

  sheets: OpenSheets;
  form: CheckinForm;
  shots: ScanShot[];
  /** Scanned books that the service still looks for. They get a card only if it finds nothing. */
  sought: ScanShot[];
  /** Books that `scanned` counts already, and must not count again once they get a name. */
  counted: ReadonlySet<string>;
  /** Shots that are settled and have left the strip. */
  doneCount: number;
  /** The unidentified book that the next cover photo is meant to identify. */
  placeholder: string | null;
  /** The barcode of the book on the next cover photo, if it is known. */
  coverIsbn: string | null;
  notThis: NotThisBook | null;
  notThisTitle: string | null;

  place: BatchPlace | null;
  /** The question where the batch goes. */
  placePrompt: 'loc' | 'lender' | null;
  spotLayer: SpotLayer | null;
  /** A photo of a new place that waits for its name. */
  placePhoto: string | null;
  /** The bookcase that the next photo of a place belongs to. */
  addTo: string | null;
  /** Books that this visit has moved, and their former places; null when one stood with its set. */
  moved: ReadonlyMap<string, string | null>;
  offer: SetOffer | null;
  /** What was logged on this visit, books and volumes. */
  logged: ReadonlySet<string>;
}

const CLOSED: OpenSheets = {
  checkin: null,
  sameIsbn: null,
  unknown: null,
  matches: null,
  candidate: null,
  lookupCands: null,
  found: null,
  naming: null,
  options: null,
};

type Opening = Pick<
  VisitState,
  'mode' | 'access' | 'capture' | 'children' | 'childId' | 'placeholder' | 'coverIsbn' | 'addTo'
>;

export const newState = (opening: Opening): VisitState => ({
  banner: null,
  busy: null,
  pops: [],
  last: null,
  scanned: 0,
  pending: 0,
  sheets: CLOSED,
  form: EMPTY_FORM,
  shots: [],
  sought: [],
  counted: new Set(),
  doneCount: 0,
  notThis: null,
  notThisTitle: null,
  place: null,
  placePrompt: null,
  spotLayer: null,
  placePhoto: null,
  moved: new Map(),
  offer: null,
  logged: new Set(),
  ...opening,
});
