import { normWork } from '@/lib/same-work';

import { type Service } from '../core/service';
import { type Book, isNameless, updateBook } from './catalogue';
import { mergeBook } from './merge-books';

const PRINTED = [
  'cover_url',
  'author',
  'publisher',
  'translator',
  'pages',
  'price',
  'pubdate',
] as const;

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
    // A box stays with the volumes that its family has listed.
    return goes.kind === 'single' ? [[goes, stays]] : [];
  });
}

/** One of a family's own books takes over the other, with what is known of it. */
export function joinBooks(service: Service, familyId: string, goes: Book, stays: Book): void {
  const lacking = PRINTED.filter((name) => stays[name] === null && goes[name] !== null);
  if (lacking.length) {
    const told = Object.fromEntries(lacking.map((name) => [name, goes[name]]));
    updateBook(service.db, stays.id, told);
  }
  mergeBook(service, familyId, goes.id, stays.id);
}
