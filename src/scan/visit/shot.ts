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
  /** Its job goes on without the page. */
  | 'handed'
  | 'confirm_match'
  | 'confirm_deep'
  | 'confirm_lookup'
  /** A barcode without a book, or a book that the user turned down. */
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
  /** Where the cover is in it; without one, all over it. */
  frame?: CoverFrameRect | null;
  /** The unidentified book of a scanned barcode. */
  bookId: string | null;
  /** The unidentified book that a cover photo was taken for. */
  placeholderId: string | null;
  /** Where the batch stood that it belongs to. */
  place: BatchPlace | null;
  isbn: string | null;
  status: ShotStatus;
  extracted: CoverText | null;
  candidates: CoverCandidate[];
  /** A title that may become a new book, where only candidates were found. */
  createTitle?: string | null;
  /** What the service found for the cover, under the name that it proposes. */
  deepBook: Book | null;
  deepConfidence: string | null;
  proposal: CoverJobResult['proposal'];
  /** Taken to look a book up, not to shelve it. */
  lookup: boolean;
  identified: CoverJobResult['identified'];
  lookupBookId: string | null;
  /** The service has just looked for it in vain. */
  wasSought?: boolean;
  doneLabel: string | null;
  error: string | null;
  quotaBlocked: boolean;
  /** Nothing got through when it was sent. */
  isCutOff?: boolean;
  /** A cover photo has taken the place of a barcode's picture. */
  coverShot?: boolean;
  notThis?: NotThisBook;
  /** A reading is owed for the book, once it is known. */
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

/** The user has something to do about it. */
export const needsUser = ({ status }: ScanShot): boolean =>
  status.startsWith('confirm_') || status === 'unresolved' || status === 'failed';
