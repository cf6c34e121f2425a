import { type Service } from '../../core/service';
import { type Book } from '../catalogue';
import { isHomePhoto } from '../shelf';

export const PRINTED = [
  'author',
  'publisher',
  'translator',
  'pages',
  'price',
  'pubdate',
  'producer',
] as const;

/** What a family has said of a book that had no name yet. */
export const saidOf = (book: Book): Partial<Book> =>
  Object.fromEntries(
    PRINTED.filter((name) => book[name] !== null).map((name) => [name, book[name]]),
  );

/** What it has said of one that turns out to be everybody's, who don't say so. */
export function ownWords(familyId: string, from: Book, other: Book): Partial<Book> {
  const isSaid = from.family_id === familyId && from.kind !== 'volume';
  if (!isSaid || other.family_id !== null) return {};
  const said = Object.entries(saidOf(from)) as [keyof Book, never][];
  // Authors are written in many ways.
  const isNews = ([name, value]: [keyof Book, unknown]) =>
    other[name] === null || (name !== 'author' && other[name] !== value);
  return Object.fromEntries(said.filter(isNews));
}

const CORRECTED = `SELECT 1 FROM contributions
  WHERE book_id = ? AND family_id = ? AND kind = 'proposal' AND detail ->> 'field' = ?`;

/**
 * A search names any edition: of the family's own one, only who wrote it is true, and what the family has said
 * or photographed itself.
 */
export function ofAnyEdition({ db }: Service, familyId: string, book: Book): Book {
  const guessed = PRINTED.filter(
    (name) => name !== 'author' && !db.get(CORRECTED, book.id, familyId, name),
  );
  const cover_url = isHomePhoto(book.cover_url) ? book.cover_url : null;
  return {
    ...book,
    ...Object.fromEntries(guessed.map((name) => [name, null])),
    isbn: null,
    cover_url,
  };
}
