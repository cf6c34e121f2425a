import { type Service } from '../core/service';
import { type Book, insertBook, makeKnown } from './catalogue';
import { startEvaluation } from './evaluation';
import { contribute, type Contributor } from './ledger';
import { volumesOf } from './set-parts';

/**
 * Volumes as a family has listed them; each is evaluated, and sent to the family from now on. One
 * whose number is taken gets the next.
 */
export function addVolumes(
  service: Service,
  who: Contributor,
  set: Book,
  volumes: { title: string; no: number | null; isbn?: string | null }[],
): { books: Book[]; queued: number } {
  const { author, publisher, family_id } = set;
  const taken = new Set(
    volumesOf(service.db, who.familyId, set.id).map(({ volume_no }) => volume_no),
  );
  const free = (wanted: number) => {
    let no = wanted;
    while (taken.has(no)) no += 1;
    taken.add(no);
    return no;
  };
  const books = volumes.map(({ title, no, isbn = null }) =>
    insertBook(service, {
      title,
      isbn,
      author,
      publisher,
      family_id,
      kind: 'volume',
      parent_id: set.id,
      volume_no: free(no ?? 1),
    }),
  );
  for (const { id } of books) makeKnown(service.db, who.familyId, id);
  for (const { id } of books) contribute(service, who, 'set_listing', { bookId: id });
  return { books, queued: books.filter(({ id }) => startEvaluation(service, id)).length };
}
