import { coverJobErrorText } from '@/api/errors';
import { type CoverJob, type CoverJobResult } from '@/api/scanning';

import { type CheckinIntent } from './owed-readings';
import { type NotThisBook } from './scan-drafts';
import { type CoverFrameRect } from './scan-pictures';

/** A photographed cover that the service is identifying. */
export interface CoverTask extends CheckinIntent {
  /** The photo's id on the scan screen. */
  id: string;
  /** The service's job that reads the cover; empty until there is one. */
  jobId: string;
  photoUri: string | null;
  /** Where the cover is in the photo. The rest is cut off before the photo is sent. */
  frame?: CoverFrameRect | null;
  forBookId: string | null;
  /** The unidentified book that the photo is to name. */
  placeholderId: string | null;
  isbn: string | null;
  /** The photo was taken to look a book up. */
  proposeOnly?: boolean;
  notThis?: NotThisBook | null;
  at: number;
}

export type CoverJobOutcome =
  { kind: 'done'; result: CoverJobResult } | { kind: 'failed'; error: string };

/** Null while the service still reads the cover. */
export function outcomeOf(job: CoverJob): CoverJobOutcome | null {
  if (job.status === 'done' && job.result) return { kind: 'done', result: job.result };
  return job.status === 'failed' ? { kind: 'failed', error: coverJobErrorText(job) } : null;
}
