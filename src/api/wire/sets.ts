export interface VolumeName {
  no: number | null;
  title: string;
}

/** What the service knows about a book whose barcode may belong to its whole set. */
export interface SetIsbnCheck {
  isbn?: string | null;
  verdict?: string;
  case?: {
    status: string;
    volumes?: string[];
    self_no?: number | null;
    set_title?: string | null;
    have_all?: boolean;
  } | null;
  suggest_title?: string | null;
  suggest_count?: number | null;
  suggest_volumes?: string[];
  holder_title?: string | null;
  same_title?: boolean;
  photo?: boolean;
}

export interface SetIsbnRequest {
  set_title: string;
  volumes: string[];
  self_no: number | null;
  have: 'all' | 'this';
}

/** What the service knows about a book whose barcode may belong to just one of its volumes. */
export interface IsbnToVolumeCheck {
  isbn?: string | null;
  verdict?: string;
  case?: SetIsbnCheck['case'];
  volumes?: { id: string; title: string; has_isbn: boolean }[];
  suggest_volume?: number | string | null;
  suggest_count?: number | null;
}

export type IsbnToVolumeRequest = Omit<SetIsbnRequest, 'set_title'>;

export interface SetChange {
  /** `applied`, or `open` while it waits for a review. */
  status: string;
  set_id?: string;
  volume_id?: string;
}

/** Whether this family (`voted`) or enough families (`suppressed`) say that a book is no set. */
export interface SetHint {
  suppressed?: boolean;
  voted?: boolean;
  [field: string]: unknown;
}

export interface SplitProposal {
  volumes: VolumeName[];
  volume_count: number | null;
}

export interface ConfirmedVolumes {
  /** Set if the list is reviewed before it changes anything. */
  status?: 'open';
  /** How many volumes a book was split into; absent if they were added to a set. */
  split?: number;
  added?: number;
  /** How many volumes will be evaluated. */
  queued?: number;
}

export type VolumeReportKind = 'missing' | 'extra' | 'wrong_name' | 'not_set' | 'other';

export interface VolumeReport {
  id: string;
  status: 'merged' | 'judging' | 'applied' | 'open' | 'rejected' | (string & {});
  kind?: VolumeReportKind;
  note?: string | null;
  applied?: { added?: number; queued?: number } | null;
}
