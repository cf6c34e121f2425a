import { normAuthor, normWork, sameAuthor } from '@/lib/same-work';

import { type Db } from '../core/database';
import { type Service } from '../core/service';
import { type Book, HERE } from './catalogue';
import { keysOf, titleKey } from './title-keys';

/**
 * Leaves out volumes that have no ISBN and that the family doesn't know: a title in the list of
 * somebody else's box is no edition of its own.
 */
const NOT_LISTED = `(kind <> 'volume' OR isbn IS NOT NULL OR EXISTS (
  SELECT 1 FROM known_books WHERE family_id = ?1 AND book_id = books.id))`;

/** Whether a book has this title, whatever its capitals and punctuation. */
export const isTitled =
  (title: string) =>
  ({ title_key }: Book): boolean =>
    title_key === titleKey(title);

/** Titles such as "Book 1" or "上册". Every box may have one, so they don't tell which book is meant. */
const NUMBER = /^(第|book|volume|vol|part)?[\d一二三四五六七八九十]+[册本卷集]?$|^[上中下][册卷]$/;

export const isNumber = (title: string): boolean => NUMBER.test(normWork(title));

/**
 * Whether two books may be by the same author. They also may if one has no author: typed titles
 * mostly come without one, and many covers name none.
 */
export function mayShareAuthor(one: Pick<Book, 'author'>, other: Pick<Book, 'author'>): boolean {
  const [a, b] = [normAuthor(one.author), normAuthor(other.author)];
  return !a || !b || sameAuthor(a, b);
}

type Work = Pick<Book, 'id' | 'kind' | 'title' | 'title_key' | 'author'>;

/** Other editions of a book, by title and author. A set is no edition of a single book. */
export function sameWorks(db: Db, familyId: string, book: Work): Book[] {
  if (!book.title_key || isNumber(book.title)) return [];
  const titled = `SELECT * FROM books WHERE ${HERE} AND ${NOT_LISTED} AND title_key = ? AND id <> ?`;
  return db
    .all<Book>(titled, familyId, book.title_key, book.id)
    .filter(
      ({ kind, author }) =>
        (kind === 'set') === (book.kind === 'set') &&
        sameAuthor(normAuthor(book.author), normAuthor(author)),
    );
}

/**
 * Finds books of an older data file that may lack title keys or have them by an earlier rule, which took
 * "The Gruffalo" and "Gruffalo" for two titles, and all titles without letters for one. It also left out
 * the vowels of scripts from Hindi to Khmer.
 */
const OLDER = `title_key IS NULL OR title_key = ''
  OR title GLOB '*[\u0903-\u17ff]*'
  OR (title GLOB '*[:：·–—]*' AND part_key IS NULL)
  OR (title GLOB '*[&＆]*' AND title_key NOT LIKE '%and%')
  OR (title LIKE 'the %' AND title_key LIKE 'the%')
  OR ((title LIKE 'a %' OR title LIKE 'an %') AND title_key LIKE 'a%')`;

export function keyTitles({ db }: Service): void {
  const some = db.all<Pick<Book, 'id' | 'title' | 'title_key' | 'part_key'>>(
    `SELECT id, title, title_key, part_key FROM books WHERE ${OLDER}`,
  );
  const keep = 'UPDATE books SET title_key = ?, part_key = ? WHERE id = ?';
  db.transaction(() => {
    for (const { id, title, ...before } of some) {
      const { title_key, part_key } = keysOf(title);
      if (title_key === before.title_key && part_key === before.part_key) continue;
      db.run(keep, title_key, part_key, id);
    }
  });
}
