import { normWork } from '@/lib/same-work';

import { type Service } from '../core/service';
import { type Book, isNameless } from './catalogue';

const ownBooks = ({ db }: Service, familyId: string) =>
  db.all<Book>(
    `SELECT * FROM books WHERE family_id = ? AND isbn IS NOT NULL AND merged_into IS NULL
     ORDER BY rev`,
    familyId,
  );

/** Two families may call different books by one number; a book without a name is the other one. */
const isSame = (one: Book, other: Book) =>
  one.isbn === other.isbn &&
  (isNameless(one) || isNameless(other) || normWork(one.title) === normWork(other.title));

/** How much would be lost with it. */
const worth = (book: Book) =>
  4 * Number(book.kind !== 'single') + 2 * Number(!isNameless(book)) + Number(!!book.insight);

/** Books that no catalogue knows and both families have scanned, the one that goes first. */
export function findEqualBooks(service: Service, fromId: string, intoId: string): [Book, Book][] {
  const kept = ownBooks(service, intoId);
  return ownBooks(service, fromId).flatMap((book): [Book, Book][] => {
    const twin = kept.find((one) => isSame(one, book));
    if (!twin) return [];
    const [goes, stays] = worth(book) > worth(twin) ? [twin, book] : [book, twin];
    // A box takes over another one with its volumes, but no volume leaves its box.
    const areSets = goes.kind === 'set' && stays.kind === 'set';
    return goes.kind === 'single' || areSets ? [[goes, stays]] : [];
  });
}
