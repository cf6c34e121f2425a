import { type TextLanguage } from '@/constants/text-languages';
import { bookLanguage } from '@/lib/book-language';
import { type AgeRange, ageRange } from '@/lib/insight';
import { parseJson } from '@/lib/json';

import { LENDS } from './book-places';
import { baseBookFields, type BookFields, type BookFieldsRow, FAMILY_FACTS } from './books';
import { getDb } from './db';

/** A book as the shelf shows it: light enough to hold thousands of them. */
export interface ShelfBook extends BookFields {
  id: string;
  isbn: string | null;
  author: string | null;
  publisher: string | null;
  ai_error: string | null;
  /** The set in which the family has filed the book, or `SET_NONE` if it is to stand on its own. */
  set_id: string | null;
  listen_age: AgeRange | null;
  has_insight: boolean;
  borrowed: boolean;
  language: TextLanguage | null;
}

export interface ShelfBookRow extends BookFieldsRow {
  id: string;
  isbn: string | null;
  author: string | null;
  publisher: string | null;
  ai_error: string | null;
  set_id: string | null;
  borrowed: number;
  insight_facts: string | null;
}

/**
 * The columns of a `ShelfBookRow`, from a shelf row `fb` and its book `b`. The evaluation is long,
 * so it is read only once.
 */
export const SHELF_COLUMNS = `b.id, b.isbn, b.title, b.author, b.publisher, b.cover_url,
  b.meta_source, b.kind, b.parent_id, b.volume_no, b.ai_status, b.ai_error, b.text_form, b.audience,
  b.series, fb.cover_url AS family_cover, fb.set_id, ${FAMILY_FACTS},
  CASE WHEN json_valid(b.insight) THEN json_extract(b.insight, '$.listen_age.min', '$.min_age',
    '$.listen_age.max', '$.max_age', '$.language_of_text') END AS insight_facts,
  EXISTS (SELECT 1 FROM book_locations l WHERE ${LENDS}) AS borrowed`;

export function toShelfBook(row: ShelfBookRow): ShelfBook {
  const fields = baseBookFields(row);
  const [min, minAge, max, maxAge, language_of_text] =
    (parseJson(row.insight_facts) as unknown[] | null) ?? [];
  return {
    id: row.id,
    isbn: row.isbn,
    author: row.author,
    publisher: row.publisher,
    ai_error: row.ai_error,
    set_id: row.set_id,
    ...fields,
    listen_age: ageRange(min ?? minAge, max ?? maxAge),
    has_insight: row.insight_facts !== null,
    borrowed: row.borrowed === 1,
    language: bookLanguage({
      ...fields,
      title: row.title,
      isbn: row.isbn,
      insight: { language_of_text },
    }),
  };
}

/** The order of the shelf: newest first by the day a book first came, undated ones last. */
export const NEWEST_SHELVED = `fb.created_at DESC, fb.rowid DESC`;

export async function listShelfBooks(): Promise<ShelfBook[]> {
  const db = await getDb();
  const rows = await db.getAll<ShelfBookRow>(
    `SELECT ${SHELF_COLUMNS} FROM family_books fb JOIN books b ON b.id = fb.book_id
     WHERE fb.deleted = 0 ORDER BY ${NEWEST_SHELVED}`,
  );
  return rows.map(toShelfBook);
}

export async function shelfLanguageCounts(): Promise<Map<TextLanguage, number>> {
  const counts = new Map<TextLanguage, number>();
  for (const { kind, language } of await listShelfBooks()) {
    if (kind !== 'set' && language) counts.set(language, (counts.get(language) ?? 0) + 1);
  }
  return counts;
}
