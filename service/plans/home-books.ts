import { type TextLanguage } from '@/constants/text-languages';
import { diffDays } from '@/lib/day';
import { notForKids } from '@/lib/text-form';

import { type Book, insightIn, MAY_HAVE } from '../books/catalogue';
import { languagesOf } from '../books/facts';
import { isErotica } from '../books/outside/outside-books';
import { type Insight } from '../catalogue/books';
import { textOrNull, type Values } from '../core/rows';
import { localTime, type Service } from '../core/service';
import { withAges } from './ages';

/**
 * What plans need of a book, beside its evaluation. With thousands of books at home, reading all
 * columns would take twice as long.
 */
const COLUMNS = [
  'id',
  'isbn',
  'title',
  'ai_status',
  'text_form',
  'pages',
  'audience',
  'parent_id',
  'volume_no',
  'series',
  'series_no',
] as const satisfies (keyof Book)[];
/** The greater part of an evaluation, which plans don't need either. */
const UNUSED = [
  'summary',
  'translations',
  'review_digest',
  'ratings',
  'leveling',
  'page_prompts',
] as const satisfies (keyof Insight)[];

/** A book that is at home. */
export interface HomeBook {
  book: Pick<Book, (typeof COLUMNS)[number] | 'insight'>;
  insight: Omit<Insight, (typeof UNUSED)[number]>;
  lang: TextLanguage | null;
  /** Days since it came. */
  shelved: number;
  /** The set that the family keeps the book in, if that isn't the one that the book belongs to. */
  filedIn: string | null;
}

/**
 * The books on the family's own shelf, without erotica. Sets are left out, since their volumes stand
 * there as well.
 */
export function homeBooks(service: Service, familyId: string): HomeBook[] {
  const { db, now } = service;
  const today = localTime(now());
  const rows = db.all<HomeBook['book'] & { row: string }>(
    `SELECT ${COLUMNS.map((name) => `books.${name}`).join()}, r.data AS row,
       json_remove(insight, ${UNUSED.map((name) => `'$.${name}'`).join()}) AS insight
     FROM rows r JOIN books ON books.id = r.book_id
     WHERE ${MAY_HAVE} AND r.family_id = ?1 AND r.tab = 'family_books' AND r.deleted = 0
       AND kind <> 'set' AND audience IS NOT 'restricted'
     ORDER BY volume_no, books.id`,
    familyId,
  );
  const languageOf = languagesOf(db, familyId);
  const allowed = rows.filter((book) => !notForKids(book.audience) || !isErotica(service, book));
  const books = allowed.map((book) => {
    const insight = insightIn(book) ?? {};
    const { created_at, set_id } = JSON.parse(book.row) as Values;
    return {
      book,
      insight,
      lang: languageOf(book, insight),
      shelved: diffDays(String(created_at ?? today), today),
      filedIn: textOrNull(set_id),
    };
  });
  return withAges(books);
}
