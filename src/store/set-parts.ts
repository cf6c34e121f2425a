import { SET_NONE } from '@/lib/shelf-fold';

/**
 * Begins an SQL statement about some books. The statement can then use these names:
 * - `wanted`: the books themselves, given as one JSON list of ids;
 * - `filed`: if there are sets among them, the books that the family keeps in these sets: it has
 *   filed them there itself, or they are the set's volumes and not filed anywhere else;
 * - `with_parts`: `wanted` and `filed` together;
 * - `related`: all books that have to do with these sets, even if they stand elsewhere or were
 *   never at home.
 */
export const WANTED = `WITH
  wanted(book_id) AS (SELECT value FROM json_each(?)),
  filed AS (
    SELECT book_id FROM family_books WHERE set_id IN wanted
    UNION ALL
    SELECT f.book_id FROM books v CROSS JOIN family_books f ON f.book_id = v.id
    WHERE v.parent_id IN wanted AND f.set_id IS NULL
  ),
  with_parts AS (SELECT book_id FROM wanted UNION ALL SELECT book_id FROM filed),
  related AS (
    SELECT id AS book_id FROM books WHERE parent_id IN wanted
    UNION SELECT book_id FROM set_members WHERE set_id IN wanted
    UNION SELECT book_id FROM family_books WHERE set_id IN wanted
  )`;

/**
 * The catalogue set that a book `b` with the shelf row `fb` stands with: the one that the family
 * has filed it under, else the one that it is a volume of. Null if the family has filed the book in
 * a set that it has made itself, or on its own.
 */
export const FOLLOWED_SET = `CASE
  WHEN fb.set_id IS NULL THEN b.parent_id
  WHEN fb.set_id = '${SET_NONE}'
    OR EXISTS (SELECT 1 FROM family_sets s WHERE s.id = fb.set_id AND s.deleted = 0) THEN NULL
  WHEN EXISTS (SELECT 1 FROM books s WHERE s.id = fb.set_id AND s.kind = 'set') THEN fb.set_id
  ELSE b.parent_id END`;
