export interface VolumeName {
  no: number | null;
  title: string;
}

/** What the service knows before a barcode becomes a set's. */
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

/** The same for a barcode that belongs to one volume of a set. */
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
  /** `applied`, or waiting to be looked at. */
  status: string;
  set_id?: string;
  volume_id?: string;
}

/** The service takes a book for a set, or no longer does. */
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
  /** Other families have the book too: what was listed is looked at first. */
  status?: 'open';
  /** Into so many volumes; none when they were added to a set. */
  split?: number;
  added?: number;
  /** Volumes that will be evaluated. */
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
