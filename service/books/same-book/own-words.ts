import { type Service } from '../../core/service';
import { type Book, isAnyEdition } from '../catalogue';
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

/** What it has said of one that turns out to be another, of which others don't say so, or a search has guessed. */
export function ownWords(
  service: Service,
  familyId: string,
  from: Book,
  other: Book,
): Partial<Book> {
  const isSaid = from.family_id === familyId && from.kind !== 'volume';
  const isGuess = isAnyEdition(other);
  if (!isSaid || (other.family_id !== null && !isGuess)) return {};
  const known = isGuess ? ofAnyEdition(service, familyId, other) : other;
  const said = Object.entries(saidOf(from)) as [keyof Book, never][];
  // Authors are written in many ways.
  const isNews = ([name, value]: [keyof Book, unknown]) =>
    known[name] === null || (!isGuess && name !== 'author' && known[name] !== value);
  return Object.fromEntries(said.filter(isNews));
}

const CORRECTED = `SELECT 1 FROM contributions
  WHERE book_id IN (SELECT ?1 UNION ALL SELECT id FROM books WHERE merged_into = ?1)
    AND family_id = ?2 AND kind = 'proposal' AND detail ->> 'field' = ?3`;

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
