import { type CoverCandidate, type CoverJobResult } from '@/api/scanning';
import { type NotThisBook } from '@/jobs/scan-drafts';
import { type CoverFrameRect } from '@/jobs/scan-pictures';
import { type Book } from '@/store/books';
import { type UiStrings } from '@/strings';

import { type BatchPlace } from '../places/batch-place';

/** What was read off a cover. */
export interface CoverText {
  title: string | null;
  author: string | null;
}

export type ShotStatus =
  | 'queued'
  | 'matching'
  | 'deep'
  /** The page has closed, or is closing, while the service goes on reading the cover. */
  | 'handed'
  | 'confirm_match'
  | 'confirm_deep'
  | 'confirm_lookup'
  /** A barcode whose book has no name, or a find that the user has turned down. */
  | 'unresolved'
  | 'failed'
  | 'done';

/** A photographed cover, or a scanned barcode that the catalogue does not know. */
export interface ScanShot {
  id: string;
  kind: 'cover' | 'scan';
  /** The picture that is sent; empty where the camera gave none. */
  base64: string;
  /** The whole photo on this phone. */
  uri: string | null;
  /** Where the cover lies in the photo; without a frame it fills the photo. */
  frame?: CoverFrameRect | null;
  /** The unidentified book of a scanned barcode. */
  bookId: string | null;
  /** The unidentified book that a cover photo is meant to identify. */
  placeholderId: string | null;
  /** Where the book goes, as it was chosen when the shot was taken. */
  place: BatchPlace | null;
  isbn: string | null;
  status: ShotStatus;
  extracted: CoverText | null;
  candidates: CoverCandidate[];
  /** The title that was read, which may become a new book if no candidate is right. */
  createTitle?: string | null;
  /**
   * The book that the service found for the cover. If there is a `proposal`, this is the
   * unidentified book, already with the proposed title.
   */
  deepBook: Book | null;
  deepConfidence: string | null;
  proposal: CoverJobResult['proposal'];
  /** Taken to look a book up, not to shelve it. */
  lookup: boolean;
  identified: CoverJobResult['identified'];
  lookupBookId: string | null;
  /** The service has just looked for this barcode's book and found nothing. */
  wasSought?: boolean;
  doneLabel: string | null;
  error: string | null;
  quotaBlocked: boolean;
  /** The photo could not be sent because nothing got through to the service. */
  isCutOff?: boolean;
  /** A cover photo has taken the place of a barcode's picture. */
  coverShot?: boolean;
  notThis?: NotThisBook;
  /** `checkin` when a reading is to be logged as soon as the book is known. */
  intent: 'checkin' | null;
  intentChildId: string | null;
  shotAt: number;
  jobId: string | null;
}

export const makeShot = (fields: Pick<ScanShot, 'id' | 'kind'> & Partial<ScanShot>): ScanShot => ({
  base64: '',
  uri: null,
  bookId: null,
  placeholderId: null,
  place: null,
  isbn: null,
  status: 'queued',
  extracted: null,
  candidates: [],
  deepBook: null,
  deepConfidence: null,
  proposal: null,
  lookup: false,
  identified: null,
  lookupBookId: null,
  doneLabel: null,
  error: null,
  quotaBlocked: false,
  intent: null,
  intentChildId: null,
  shotAt: Date.now(),
  jobId: null,
  ...fields,
});

export function shotLabel(shot: ScanShot, t: UiStrings['scan']): string {
  const labels: Record<ShotStatus, string> = {
    queued: t.statusQueued,
    matching: t.statusMatching,
    deep: t.statusDeep,
    handed: t.statusHanded,
    confirm_match: t.statusConfirm,
    confirm_deep: t.statusConfirm,
    confirm_lookup: t.statusConfirm,
    unresolved: t.statusUnresolved,
    failed: shot.quotaBlocked ? t.statusQuota : t.statusFailed,
    done: shot.doneLabel ? `✓ ${shot.doneLabel}` : t.shelved,
  };
  return labels[shot.status];
}

/** Whether the shot waits for the user to do something. */
export const needsUser = ({ status }: ScanShot): boolean =>
  status.startsWith('confirm_') || status === 'unresolved' || status === 'failed';
