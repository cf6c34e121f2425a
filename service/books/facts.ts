import { type TextLanguage } from '@/constants/text-languages';
import { bookLanguage } from '@/lib/book-language';
import { toTextForm, toTextLanguage } from '@/lib/text-form';

import { type Insight } from '../catalogue/books';
import { type Db } from '../core/database';
import { writeRow } from '../core/rows';
import { newId, type Service } from '../core/service';
import { type Book } from './catalogue';

/** Notes what a family knows of its own copy of a book, unless the same is noted already. */
export function noteFact(
  service: Service,
  familyId: string,
  fact: { book_id: string; field: string; value: string },
): void {
  const known = service.db.get(
    `SELECT 1 FROM rows
     WHERE family_id = ? AND book_id = ? AND tab = 'family_book_facts' AND deleted = 0
       AND data ->> 'field' = ? AND data ->> 'value' = ?`,
    ...[familyId, fact.book_id, fact.field, fact.value],
  );
  if (!known) writeRow(service, familyId, 'family_book_facts', newId(service), fact);
}

export const lastSaid = ({ db }: Service, familyId: string, bookId: string, field: string) =>
  db.get<{ id: string; value: string | null }>(
    `SELECT id, data ->> 'value' AS value FROM rows
     WHERE family_id = ? AND book_id = ? AND tab = 'family_book_facts' AND deleted = 0
       AND data ->> 'field' = ? ORDER BY rev DESC`,
    ...[familyId, bookId, field],
  );

/** The book's number in the catalogue or, where that has none, the one on the family's copy. */
export const isbnOn = (service: Service, familyId: string, { id, isbn }: Book): string | null =>
  isbn ?? (lastSaid(service, familyId, id, 'printed_isbn')?.value || null);

/** Tells the languages of a family's books, as its phones do. */
export function languagesOf(db: Db, familyId: string) {
  const facts = db.all<{ about: string; value: unknown }>(
    `SELECT book_id || ' ' || (data ->> 'field') AS about, data ->> 'value' AS value FROM rows
     WHERE family_id = ? AND tab = 'family_book_facts' AND deleted = 0
       AND data ->> 'field' IN ('text_form', 'language_of_text') ORDER BY rev`,
    familyId,
  );
  const said = new Map(facts.map(({ about, value }) => [about, value]));
  return (
    book: Pick<Book, 'id' | 'title' | 'isbn' | 'text_form'>,
    insight: Pick<Insight, 'language_of_text'> | null,
  ): TextLanguage | null =>
    bookLanguage({
      title: book.title,
      isbn: book.isbn,
      family_text_form: toTextForm(said.get(`${book.id} text_form`)),
      family_language: toTextLanguage(said.get(`${book.id} language_of_text`)),
      text_form: toTextForm(book.text_form),
      insight,
    });
}

/** Notes the language of a family's copy in place of an earlier one; false if the app doesn't know it. */
export function noteLanguage(
  service: Service,
  familyId: string,
  book_id: string,
  language: string,
): boolean {
  if (!familyId || !toTextLanguage(language)) return false;
  const text_form = language === 'wordless' ? 'wordless' : 'printed';
  for (const [field, value] of Object.entries({ text_form, language_of_text: language })) {
    const id = lastSaid(service, familyId, book_id, field)?.id ?? newId(service);
    writeRow(service, familyId, 'family_book_facts', id, { book_id, field, value });
  }
  return true;
}

/**
 * Notes a language that was read off a page. A language that is noted already stays, since the family
 * may have picked it; false if the page has another.
 */
export function noteReadLanguage(
  service: Service,
  familyId: string,
  bookId: string,
  language: string,
): boolean {
  const picked = lastSaid(service, familyId, bookId, 'language_of_text')?.value;
  return picked ? picked === language : noteLanguage(service, familyId, bookId, language);
}
