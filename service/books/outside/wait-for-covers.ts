import { setTimeout as sleep } from 'node:timers/promises';

import { type Service } from '../../core/service';
import { askOutside } from './outside-books';

const LONGEST_MS = 8000;
const LOOK_MS = 200;

/** The numbers that Open Library is still to be asked for, or whose covers are still to be fetched. */
const COMING = `SELECT 1 FROM json_each(?) WHERE value IN (SELECT isbn FROM outside_questions)
  OR value IN (SELECT isbn FROM outside_books WHERE picture IS NOT NULL)`;

/**
 * Gets the covers of books that a search has found. After some seconds, the user sees the books as
 * they are: those without a cover get theirs later, on the shelf or the wish list.
 */
export async function waitForCovers(service: Service, isbns: string[]): Promise<void> {
  const { db, closing } = service;
  for (const isbn of isbns) askOutside(service, isbn, 'lookup', isbn);
  const end = performance.now() + LONGEST_MS;
  const isComing = () => performance.now() < end && db.get(COMING, JSON.stringify(isbns));
  while (!closing.aborted && isComing()) await sleep(LOOK_MS, undefined, { ref: false });
}
