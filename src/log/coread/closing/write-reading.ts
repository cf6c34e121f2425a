import { getDb } from '@/store/db';
import { addFamilyNote } from '@/store/family-notes';
import { type Reaction, saveReadingFeedback } from '@/store/reactions';
import {
  addReadingLog,
  isReadSince,
  type ReadingMode,
  updateReadingLog,
} from '@/store/reading-logs';

import { LONGEST_MS } from '../timer';

/** The note of every log that the reading mode adds, whether the child read alone or not. */
const COREAD = 'coread';

export interface FinishedReading {
  bookId: string;
  /** The log that a check-in has written already. */
  logId: string | null;
  childId: string;
  /** Milliseconds since 1970. */
  startedAt: number;
  finishedAt: number;
  minutes: number;
  page: number | null;
  mode: ReadingMode | null;
  finished: boolean;
  feeling: { reaction: Reaction | null; tags: string[] };
  note: { body: string; childId: string | null; share: boolean };
}

/** Writes all that the form says, or nothing, so that a second try doubles nothing. */
export async function writeReading(reading: FinishedReading): Promise<string> {
  const { bookId, childId, minutes, page, mode, finished, feeling, note } = reading;
  // A check-in that is older than this belongs to an earlier reading, so this one gets its own log.
  const since = new Date(reading.startedAt - LONGEST_MS);
  const db = await getDb();
  return db.withTransaction(async (tx) => {
    if (note.body.trim()) {
      await addFamilyNote(bookId, note.body, false, note.childId, note.share, tx);
    }
    let { logId } = reading;
    if (logId && (await isReadSince(logId, since, tx))) {
      const told = { duration_min: minutes, page_no: page, mode, child_id: childId };
      await updateReadingLog(logId, { ...told, ...(finished && { finished }) }, tx);
    } else {
      const told = { page_no: page, mode, finished };
      const readAt = new Date(reading.finishedAt);
      logId = await addReadingLog(bookId, childId, minutes, COREAD, readAt, told, tx);
    }
    if (finished && feeling.reaction) {
      const { reaction, tags } = feeling;
      await saveReadingFeedback(logId, { reaction, reason_tags: tags }, tx);
    }
    return logId;
  });
}
