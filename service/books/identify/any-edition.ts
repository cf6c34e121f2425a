import { type Service } from '../../core/service';
import { type Book, getBook, isAnyEdition } from '../catalogue';
import { isbnOn } from '../facts';
import { bookBehind } from '../find-book';
import { mergeBook } from '../merge-books';
import { isNumber, mayShareAuthor } from '../same-title';
import { onShelf } from '../shelf';

/** What has been found by its title, or typed, has no number that anybody has seen. */
const TITLED = `SELECT one.id AS stays, other.id AS goes
  FROM json_each(?2) CROSS JOIN books one ON one.id = value
  CROSS JOIN books other ON other.title_key = one.title_key AND other.family_id = ?1
  WHERE one.title_key <> '' AND other.id <> one.id
    AND one.merged_into IS NULL AND other.merged_into IS NULL
    AND (other.meta_source = 'openlibrary-search' AND other.kind <> 'volume'
      OR other.isbn IS NULL AND other.printed_isbn IS NULL
        AND other.kind = 'single' AND one.kind = 'single')`;

/**
 * A title names any one edition of a book. The family's own copy, once it is known by its number, takes the
 * place of that one, and all that was noted of it. True where that was at home.
 */
export function replaceAnyEdition(service: Service, familyId: string, bookIds: string[]): boolean {
  const { db } = service;
  let wasHome = false;
  const pairs = db.all<{ stays: string; goes: string }>(TITLED, familyId, JSON.stringify(bookIds));
  for (const { stays, goes } of pairs) {
    // An earlier pair may have changed them.
    if ([stays, goes].some((id) => bookBehind(service, familyId, id) !== id)) continue;
    const [own, other] = [getBook(db, stays)!, getBook(db, goes)!];
    const isFound = isAnyEdition(other);
    const isNumbered = (book: Book) =>
      Boolean(book.printed_isbn ?? isbnOn(service, familyId, book));
    if (!isNumbered(own) || (!isFound && isNumbered(other))) continue;
    if (isNumber(own.title) || !mayShareAuthor(other, own) || !onShelf(db, familyId, stays))
      continue;
    wasHome ||= onShelf(db, familyId, goes);
    mergeBook(service, familyId, goes, stays);
  }
  return wasHome;
}
