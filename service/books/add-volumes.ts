import { type Service } from '../core/service';
import { type Book, insertBook, makeKnown } from './catalogue';
import { startEvaluation } from './evaluation/evaluation';
import { contribute, type Contributor } from './ledger';
import { freeNumbers } from './set-parts';

/**
 * Adds volumes to a set, as a family has listed them. The family's phones get them with the next sync;
 * `queued` counts those that are being evaluated.
 */
export function addVolumes(
  service: Service,
  who: Contributor,
  set: Book,
  volumes: { title: string; no: number | null; isbn?: string | null }[],
): { books: Book[]; queued: number } {
  const { author, publisher, family_id } = set;
  const numberFor = freeNumbers(service.db, who.familyId, set.id);
  const books = volumes.map(({ title, no, isbn = null }) =>
    insertBook(service, {
      title,
      isbn,
      author,
      publisher,
      family_id,
      kind: 'volume',
      parent_id: set.id,
      volume_no: numberFor(no),
    }),
  );
  for (const { id } of books) makeKnown(service.db, who.familyId, id);
  for (const { id } of books) contribute(service, who, 'set_listing', { bookId: id });
  return { books, queued: books.filter(({ id }) => startEvaluation(service, id)).length };
}
