/*
 * Fills in content notes for books whose evaluation has none. The route only checks and queues,
 * and the ending later reads the book again and stores the result, so the two share nothing but
 * the book's id.
 */
import { type QueuedAnswer } from '@/api/wire/scanning';

import { insightOf } from '../../catalogue/books';
import { mayAttempt } from '../../core/attempts';
import { type Callers } from '../../core/callers';
import { type Endings, isUnderWay, startLater } from '../../core/later';
import { Refusal } from '../../core/refusal';
import { type Service } from '../../core/service';
import { getBook, insightIn, updateBook } from '../catalogue';
import { entryOf } from '../photos/printed';
import { theBook } from '../shelf';
import { warningsIn, withWarnings } from '../warnings';

const SUPPLEMENT_MS = 20_000;
const PER_HOUR = 20;
const HOUR_MS = 3_600_000;

/** Adds what an older evaluation lacks, such as notes on the content. */
export function supplementRoutes({ member }: Callers, service: Service): void {
  member.post<QueuedAnswer>('/books/:id/supplement', ({ who, param }) => {
    const book = theBook(service, who, param('id'));
    const insight = insightIn(book);
    if (!insight || isUnderWay(service, 'evaluation', book.id)) {
      return { queued: false, reason: 'running' };
    }
    // An empty list is truthy and counts as done; only null or a missing field goes on. So a book
    // for which nothing was found may be asked about again.
    if (insight.content_notes) return { queued: false, reason: 'already' };
    // Comes before the limit, so asking again while a job waits isn't held against the 20 an hour.
    if (isUnderWay(service, 'supplement', book.id)) return { queued: true };
    if (!mayAttempt(service, `supplement:${who.userId}`, PER_HOUR, HOUR_MS)) {
      throw new Refusal(429, 'supplement_limit');
    }
    startLater(service, 'supplement', book.id, SUPPLEMENT_MS);
    return { queued: true };
  });
}

function endSupplement(service: Service, bookId: string): void {
  const book = getBook(service.db, bookId);
  const insight = book && insightIn(book);
  if (!insight) return;
  const entry = entryOf(book, null);
  const found = entry && insightOf({ ...entry, unchecked: undefined });
  const checked = {
    ...insight,
    genres: found?.genres ?? insight.genres ?? [],
    // Null when nobody knows. An empty list would say that there is nothing to warn of.
    content_notes: found?.content_notes ?? null,
  };
  // The new content_notes replace the old ones, which may include a parent's warning sent while
  // the job waited. So the warnings are taken from the old insight and put in again.
  updateBook(service.db, bookId, {
    insight: JSON.stringify(withWarnings(checked, warningsIn(insight))),
  });
}

export const SUPPLEMENT_ENDINGS: Endings = { supplement: endSupplement };
