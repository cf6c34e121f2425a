import { PENDING_TITLE } from '@/lib/book-title';
import { type BookInsight, parseInsight } from '@/lib/insight';
import { parseJson } from '@/lib/json';
import {
  type Audience,
  type TextForm,
  toAudience,
  toTextForm,
  toTextLanguage,
} from '@/lib/text-form';
import { type TextLanguage } from '@/constants/text-languages';
import { currentStrings } from '@/strings';

import { getDb, type Sql } from './db';

export type AiStatus = 'none' | 'pending' | 'done';
export type BookKind = 'single' | 'set' | 'volume';

/** The fields that all book records have. The family's own cover replaces the catalogue's. */
export interface BookFields {
  title: string;
  cover_url: string | null;
  has_family_cover: boolean;
  meta_source: string | null;
  ai_status: AiStatus;
  kind: BookKind;
  parent_id: string | null;
  volume_no: number | null;
  text_form: TextForm | null;
  audience: Audience | null;
  series: string | null;
  pages: number | null;
  price: string | null;
  pubdate: string | null;
  producer: string | null;
  translator: string | null;
  family_text_form: TextForm | null;
  family_language: TextLanguage | null;
}

type Stored = Partial<Record<keyof BookFields, unknown>>;

/** A row of `books`, with the family's own cover and facts in further columns. */
export interface BookFieldsRow extends Omit<Stored, 'has_family_cover'> {
  title: string;
  cover_url: string | null;
  family_cover: string | null;
}

/** The value of a fact that the family states of its own copy; the newest of several counts. */
const fact = (field: string) => `(SELECT value FROM family_book_facts f
  WHERE f.book_id = b.id AND f.field = '${field}' AND f.deleted = 0
  ORDER BY f.rev DESC, f.rowid DESC LIMIT 1)`;

/** To select beside the columns of `books b`. */
export const FAMILY_FACTS = `${fact('text_form')} AS family_text_form,
  ${fact('language_of_text')} AS family_language`;

const textOrNull = (value: unknown) => (value as string | null | undefined) ?? null;

export function displayTitle(title: string, audience: unknown): string {
  return audience === 'restricted' ? currentStrings().restrictedTitle : title;
}

export function baseBookFields(row: BookFieldsRow): BookFields {
  const { ai_status: status, kind, pages } = row;
  return {
    title: displayTitle(row.title, row.audience),
    cover_url: row.family_cover ?? row.cover_url,
    has_family_cover: row.family_cover !== null,
    meta_source: textOrNull(row.meta_source),
    ai_status: status === 'done' || status === 'pending' ? status : 'none',
    kind: kind === 'set' || kind === 'volume' ? kind : 'single',
    parent_id: textOrNull(row.parent_id),
    volume_no: (row.volume_no as number | null | undefined) ?? null,
    text_form: toTextForm(row.text_form),
    audience: toAudience(row.audience),
    series: textOrNull(row.series),
    pages: typeof pages === 'number' && pages > 0 ? pages : null,
    price: textOrNull(row.price),
    pubdate: textOrNull(row.pubdate),
    producer: textOrNull(row.producer),
    translator: textOrNull(row.translator),
    family_text_form: toTextForm(row.family_text_form),
    family_language: toTextLanguage(row.family_language),
  };
}

export type BuyLinks = Record<string, unknown>;

export interface Book extends BookFields {
  id: string;
  isbn: string | null;
  author: string | null;
  publisher: string | null;
  insight: BookInsight | null;
  ai_error: string | null;
  buy_links: BuyLinks | null;
  printed_isbn: string | null;
  /** This book's ISBN is printed on other books, too. */
  isbn_shared: boolean;
  rev: number;
  /** Yet to be sent: the book was made on this phone, or the service has lost it. */
  pending: boolean;
}

export interface BookRow extends BookFieldsRow {
  id: string;
  isbn: string | null;
  author: string | null;
  publisher: string | null;
  insight: string | null;
  ai_error: string | null;
  buy_links: string | null;
  printed_isbn: string | null;
  isbn_shared: number;
  rev: number;
  pending: number;
}

/** The columns of a `BookRow`, from `books b` and the shelf row `fb` with the family's cover. */
export const BOOK_COLUMNS = `b.*, fb.cover_url AS family_cover, ${FAMILY_FACTS}`;

export function parseBuyLinks(text: string | null): BuyLinks | null {
  const links = parseJson(text);
  return typeof links === 'object' ? (links as BuyLinks | null) : null;
}

export const toBook = (row: BookRow): Book => ({
  id: row.id,
  isbn: row.isbn,
  author: row.author,
  publisher: row.publisher,
  ai_error: row.ai_error,
  printed_isbn: row.printed_isbn,
  rev: row.rev,
  ...baseBookFields(row),
  insight: parseInsight(row.insight),
  buy_links: parseBuyLinks(row.buy_links),
  isbn_shared: row.isbn_shared === 1,
  pending: row.pending === 1,
});

/** A book that left the shelf keeps the cover that the family gave it. */
export async function getBook(bookId: string, tx?: Sql): Promise<Book | null> {
  const db = tx ?? (await getDb());
  const row = await db.getFirst<BookRow>(
    `SELECT ${BOOK_COLUMNS} FROM books b
     LEFT JOIN family_books fb
       ON fb.book_id = b.id AND (fb.deleted = 0 OR fb.away_reason IS NOT NULL)
     WHERE b.id = ?`,
    [bookId],
  );
  return row && toBook(row);
}

/** Titles by book id, a volume's with its set's in front. Unidentified books are left out. */
export async function getBookTitles(bookIds: string[]): Promise<Map<string, string>> {
  if (bookIds.length === 0) return new Map();
  const db = await getDb();
  const rows = await db.getAll<{ id: string; title: string; set_title: string | null }>(
    `SELECT b.id, b.title, s.title AS set_title FROM books b LEFT JOIN books s ON s.id = b.parent_id
     WHERE b.id IN (SELECT value FROM json_each(?)) AND b.title <> ?`,
    [JSON.stringify(bookIds), PENDING_TITLE],
  );
  return new Map(
    rows.map(({ id, title, set_title: set }) => [id, set ? `${set}·${title}` : title]),
  );
}

/** Whether these books have their names and evaluations yet. */
export async function listProgress(
  bookIds: string[],
): Promise<Pick<BookRow, 'id' | 'title' | 'ai_status'>[]> {
  if (bookIds.length === 0) return [];
  const db = await getDb();
  return db.getAll(
    'SELECT id, title, ai_status FROM books WHERE id IN (SELECT value FROM json_each(?))',
    [JSON.stringify(bookIds)],
  );
}

export interface BookRef {
  title: string;
  cover_url: string | null;
}

/** Titles and covers for pages that only mention a book. It may have left the shelf. */
export async function listBookRefs(bookIds: string[]): Promise<Map<string, BookRef>> {
  if (bookIds.length === 0) return new Map();
  const db = await getDb();
  const rows = await db.getAll<BookRef & { id: string }>(
    `SELECT b.id, b.title, COALESCE(f.cover_url, b.cover_url) AS cover_url
     FROM books b LEFT JOIN family_books f ON f.book_id = b.id
     WHERE b.id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(bookIds)],
  );
  return new Map(rows.map(({ id, ...ref }) => [id, ref]));
}
