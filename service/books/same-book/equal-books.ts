import { type Service } from '../../core/service';
import { type Book, getBook, isNameless, updateBook } from '../catalogue';
import { bookBehind } from '../find-book';
import { mergeBook } from './merge-books';
import { PRINTED } from './own-words';

const ownBooks = ({ db }: Service, familyId: string) =>
  db.all<Book>(
    `SELECT * FROM books WHERE family_id = ? AND isbn IS NOT NULL AND merged_into IS NULL
     ORDER BY rev`,
    familyId,
  );

/**
 * Whether two books are one. The number isn't enough, since two families may have given it to
 * different books: the titles must agree, too, unless one book has no name yet.
 */
const isSame = (one: Book, other: Book) =>
  one.isbn === other.isbn &&
  (isNameless(one) || isNameless(other) || one.title_key === other.title_key);

type Pair = [one: string, other: string];

/** The copies that two families have of the same shared books, whatever each family has changed in its own. */
const COPIES = `SELECT one.book_id AS one, other.book_id AS other
  FROM book_aliases one JOIN book_aliases other ON other.client_id = one.client_id
  WHERE one.family_id = ? AND other.family_id = ? AND one.rev IS NOT NULL AND other.rev IS NOT NULL`;

/**
 * Pairs of the same book, one from each family's own books: copies of one shared book, or books with
 * the same ISBN.
 */
export function findEqualBooks(service: Service, fromId: string, intoId: string): Pair[] {
  const copies = service.db.all<{ one: string; other: string }>(COPIES, fromId, intoId);
  const kept = ownBooks(service, intoId);
  const numbered = ownBooks(service, fromId).flatMap((book): Pair[] => {
    const twin = kept.find((one) => isSame(one, book));
    return twin ? [[book.id, twin.id]] : [];
  });
  return [...copies.map(({ one, other }): Pair => [one, other]), ...numbered];
}

const OTHERS = `SELECT 1 FROM books WHERE isbn = ? AND title = ? AND family_id IS NULL`;

/**
 * How much would be lost if the book gave way. Being a set or a volume counts most, then having a
 * name, then a name that the shared book doesn't have, then an evaluation.
 */
function worth({ db }: Service, book: Book): number {
  const isOwnName = !db.get(OTHERS, book.isbn, book.title);
  const losses = [book.kind !== 'single', !isNameless(book), isOwnName, !!book.insight];
  return losses.reduce((sum, isLost) => 2 * sum + Number(isLost), 0);
}

const SHARED = `SELECT b.* FROM book_aliases a JOIN books b ON b.id = a.client_id
  WHERE a.family_id = ? AND a.book_id IN (?, ?) AND b.family_id IS NULL AND b.isbn IS ?`;

/** The details in which `goes` differs from the shared book, and `stays` doesn't. */
function saidAlone({ db }: Service, familyId: string, goes: Book, stays: Book): Partial<Book> {
  const shared = db.get<Book>(SHARED, familyId, goes.id, stays.id, goes.isbn);
  if (!shared) return {};
  const names = (['title', ...PRINTED] as const).filter(
    (name) => goes[name] !== null && goes[name] !== shared[name] && stays[name] === shared[name],
  );
  return Object.fromEntries(names.map((name) => [name, goes[name]]));
}

/**
 * Merges two equal books. No volume leaves its box, so unless one of them is a single book, their
 * boxes are merged first.
 */
export function joinEqualBooks(service: Service, familyId: string, pair: Pair): void {
  const find = (id: string) => getBook(service.db, bookBehind(service, familyId, id))!;
  const join = (one: Book, other: Book) => {
    const [goes, stays] = worth(service, one) > worth(service, other) ? [other, one] : [one, other];
    if (goes.id === stays.id) return;
    const said = saidAlone(service, familyId, goes, stays);
    mergeBook(service, familyId, goes.id, stays.id);
    if (Object.keys(said).length > 0) updateBook(service.db, stays.id, said);
  };
  const [one, other] = pair.map(find);
  if (one.kind === 'single' || other.kind === 'single') return join(one, other);
  const [box, otherBox] = [one, other].map((book) => find(book.parent_id ?? book.id));
  join(box, otherBox);
  if (one.kind === other.kind) join(find(one.id), find(other.id));
}
