import { type BookCandidate, type BookStatus, type CatalogueBook } from './books';
import { type VolumeName } from './sets';

export interface ScanAnswer {
  status?: 'ambiguous' | 'resolved' | 'identifying' | 'unknown';
  book_id?: string;
  book?: CatalogueBook;
  candidates?: BookCandidate[];
  /** New on the family's shelf. */
  first_time?: boolean;
  /** False if the user may only log readings, and the book isn't on the shelf. */
  on_shelf?: boolean;
  cached?: boolean;
}

export interface LookupAnswer {
  status: 'ambiguous' | BookStatus;
  book?: CatalogueBook;
  candidates?: BookCandidate[];
  on_shelf?: boolean;
}

/** Other books that a barcode's number may stand for. */
export interface PrintedSuggestions {
  /** Books that are filed under the number, or have it printed on them. */
  candidates?: BookCandidate[];
  /** Books on which other families have found the number. */
  items?: BookCandidate[];
}

export interface AdoptRequest {
  isbn?: string | null;
  title?: string;
  author?: string | null;
  publisher?: string | null;
  cover_url?: string | null;
  cover_sig?: string | null;
  /**
   * How the family came by the book: `manual`, `search`, `ai_search`, `cover_match`, `cover_ai`, or
   * the source that a search has named.
   */
  source?: string;
  dd_pid?: string | null;
  book_id?: string | null;
  job_id?: string | null;
  scan_isbn?: string | null;
  not_this?: string | null;
  scan_only?: boolean;
}

export interface AdoptAnswer {
  book: CatalogueBook;
  status: BookStatus;
  candidates?: BookCandidate[];
}

/** A book that a cover may belong to. */
export interface CoverCandidate {
  book_id: string;
  title: string;
  author?: string | null;
  publisher?: string | null;
  cover_url?: string | null;
  isbn?: string | null;
  kind?: string | null;
  set_title?: string | null;
  volume_no?: number | null;
  claims_volume?: boolean;
  on_shelf?: boolean;
  away?: boolean;
  other_edition?: boolean;
  families?: number;
}

export interface CoverMatch {
  candidates: CoverCandidate[];
  /** What could be read on the cover. */
  extracted?: { title?: string | null; author?: string | null } | null;
}

/** A book as it was read off its pictures. */
interface ReadBook {
  title?: string | null;
  author?: string | null;
  publisher?: string | null;
}

export interface CoverJobResult {
  book_id?: string | null;
  book?: CatalogueBook | null;
  title?: string | null;
  /** With `high`, the scanner may put the book on the shelf without asking the user. */
  confidence?: string | null;
  /** A name for the unidentified book `book_id`. */
  proposal?: (ReadBook & { title: string; pubInfo?: PublicationInfo | null }) | null;
  library_candidates?: CoverCandidate[];
  /** What stands on the cover; only for a job with `propose_only`. */
  identified?: (ReadBook & { isbn?: string | null }) | null;
}

/** A cover that the service is reading. */
export interface CoverJob {
  job_id: string;
  status: 'done' | 'failed' | (string & {});
  result?: CoverJobResult | null;
  error_code?: string | null;
  error?: string | null;
}

export interface LookupProposal {
  title: string;
  author: string | null;
  publisher: string | null;
}

/** Whether the service has taken up work that goes on after this answer. */
export interface QueuedAnswer {
  queued?: boolean;
  /** `running`, `already`, `quota` */
  reason?: string;
}

/** With the reason `already`, the book had a name before. `book_id` may differ from the id sent. */
export interface NamedAnswer extends QueuedAnswer {
  book_id?: string;
}

export interface CoverUpload {
  cover_url: string | null;
  /** The photo shows another book. */
  mismatch?: boolean;
  reported?: boolean;
}

export type CoverSampleSource = 'cover_shot' | 'volume_shot' | 'lookup_shot' | 'scan_frame';

export interface CoverSample {
  sample_id: string;
  /** Present when the picture became the book's cover. */
  cover_url?: string | null;
}

/** The corners of a cover within its photo, as `[x, y]` with numbers from 0 to 1. */
export type Quad = [number, number][];

/** What a copyright page says. */
export interface PublicationInfo {
  pages?: number | null;
  price?: string | null;
  pubdate?: string | null;
  producer?: string | null;
  translator?: string | null;
}

/** A list of volumes that was read from a set's box or pages. */
export interface SetProposal {
  action: 'add' | 'split';
  volumes: VolumeName[];
  /** How many there are, even if not all could be read. */
  count?: number | null;
}

/** Photographed pages that the service is reading. */
export interface PageEvidenceJob {
  job_id: string;
  status: 'queued' | 'running' | 'done' | 'failed' | (string & {});
  purpose?: 'catalog' | 'box' | null;
  /** This user has sent the photos. */
  mine?: boolean;
  /** Only a list of volumes was read, and nothing about the book itself. */
  listing_only?: boolean;
  /** The list was read from the box of a set. */
  box?: boolean;
  /** The set has got the listed volumes already, so the user isn't asked about them. */
  set_applied?: boolean;
  set_proposal?: SetProposal | null;
  naming?: (ReadBook & PublicationInfo) | null;
  /** What the user had reported about the book was checked too. */
  my_reports?: boolean;
  legibility?: 'partial' | (string & {}) | null;
  error?: string | null;
}

export interface SetPhotoJob {
  id?: string;
  status: 'done' | 'failed' | (string & {});
  error?: string | null;
  result?: {
    outcome: string;
    name?: string | null;
    book_id?: string | null;
    book_title?: string | null;
  } | null;
}
