import { SET_NONE } from '@/lib/shelf-fold';

/**
 * Names the books that a statement is about, given as one JSON list of ids: `wanted`. Where they are
 * sets, `filed` are the shelf's books that the family keeps in them: what it filed there itself, and
 * the catalogue's volumes that it has not filed anywhere else. `with_parts` are both. `related` is all
 * that has to do with those sets, also what stands elsewhere or was never at home.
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
 * The same from the book's side: the catalogue set that a shelf row `fb` of a book `b` stands with, which
 * is the one that the family filed it under, else the one that it is a volume of. None in a set of the
 * family's own, or on its own.
 */
export const FOLLOWED_SET = `CASE
  WHEN fb.set_id IS NULL THEN b.parent_id
  WHEN fb.set_id = '${SET_NONE}'
    OR EXISTS (SELECT 1 FROM family_sets s WHERE s.id = fb.set_id AND s.deleted = 0) THEN NULL
  WHEN EXISTS (SELECT 1 FROM books s WHERE s.id = fb.set_id AND s.kind = 'set') THEN fb.set_id
  ELSE b.parent_id END`;
