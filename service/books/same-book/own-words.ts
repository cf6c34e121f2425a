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

/** The printed details that a book has. On a book without a name, they are what its family has said of it. */
export const saidOf = (book: Book): Partial<Book> =>
  Object.fromEntries(
    PRINTED.filter((name) => book[name] !== null).map((name) => [name, book[name]]),
  );

/**
 * The family's book `from` turns out to be `other`. These are the details that the family has given,
 * and that `other` lacks or tells differently. There are none if `other` is the family's own already,
 * unless its details were guessed by a search.
 */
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
  // An author that differs doesn't count: one name is written in many ways.
  const isNews = ([name, value]: [keyof Book, unknown]) =>
    known[name] === null || (!isGuess && name !== 'author' && known[name] !== value);
  return Object.fromEntries(said.filter(isNews));
}

const CORRECTED = `SELECT 1 FROM contributions
  WHERE book_id IN (SELECT ?1 UNION ALL SELECT id FROM books WHERE merged_into = ?1)
    AND family_id = ?2 AND kind = 'proposal' AND detail ->> 'field' = ?3`;

/**
 * The book without what a search has guessed. A search by title may find any edition, so only the
 * title and the author are sure to hold for the family's copy. What the family has corrected or
 * photographed itself stays, too.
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
