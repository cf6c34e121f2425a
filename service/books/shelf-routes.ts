/*
 * Two routes act on a book that the service already knows: one puts it on the family's shelf, the
 * other asks for its evaluation. Both resolve the id through `theBook` first, so a book that the
 * family may not see ends the request before anything is written.
 */
import { type QueuedAnswer } from '@/api/wire/scanning';

import { type Callers } from '../core/callers';
import { type Service } from '../core/service';
import { mustBeAllowed } from '../family/rights';
import { bringHome } from './bring-home';
import { askForEvaluation } from './evaluation/evaluation';
import { cleanIsbn } from './find-book';
import { noteSeenIsbn } from './same-book/merge-books';
import { theBook } from './shelf';

/** Puts books that the service knows on the family's shelf, and has them evaluated on request. */
export function shelfRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  member.post<{ first_time: boolean }>('/books/:id/shelf', ({ who, param, body }) => {
    mustBeAllowed(service, who, 'inventory');
    const book = theBook(service, who, param('id'));
    const scanned = cleanIsbn(body.text('scanned_isbn', 40));
    // The scanned number and the move to the shelf are stored together or not at all.
    return db.transaction(() => {
      noteSeenIsbn(service, who.familyId, book.id, scanned);
      return { first_time: bringHome(service, who, book.id) };
    });
  });

  member.post<QueuedAnswer>('/books/:id/enrich', ({ who, param }) => ({
    queued: askForEvaluation(service, theBook(service, who, param('id')).id, who),
  }));
}
