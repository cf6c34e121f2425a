import { valuesOf } from '../../core/rows';
import { type Service } from '../../core/service';
import { bringAgain, bringVolumes } from '../bring-home';
import { type Book, getBook, isInvented, MAY_HAVE, PENDING_TITLE } from '../catalogue';
import { isbnOn } from '../facts';
import { bookBehind } from '../find-book';
import { mergeBook } from './merge-books';
import { isNumber, mayShareAuthor } from '../same-title';
import { onShelf, shelfRow } from '../shelf';
import { inSeries } from '../title-keys';

type Key = 'title_key' | 'part_key';
const sharing = (its: Key, ones: Key, whose: '?1' | 'NULL') => `
  SELECT books.id AS one, other.id AS other, COALESCE(books.volume_no, other.volume_no) AS no
  FROM json_each(?2) CROSS JOIN books ON books.id = value
  CROSS JOIN books other ON other.${its} = books.${ones} AND other.family_id IS ${whose}
  CROSS JOIN known_books k ON k.family_id = ?1 AND k.book_id = other.id
  WHERE ${MAY_HAVE} AND books.${ones} <> '' AND books.id <> other.id
    AND books.title <> '${PENDING_TITLE}' AND (books.kind <> other.kind OR books.isbn = other.isbn)`;

/** Some books, each with those that the family knows under the same title, with its series or without. */
const ALIKE = (['?1', 'NULL'] as const)
  .flatMap((whose) => [
    sharing('title_key', 'title_key', whose),
    sharing('title_key', 'part_key', whose),
    sharing('part_key', 'title_key', whose),
  ])
  .join(' UNION ALL ')
  .concat(' ORDER BY no');

/** A family that only looks at a box has its books for themselves. */
const hasBox = ({ db }: Service, familyId: string, { id, family_id, parent_id }: Book): boolean =>
  family_id !== null || onShelf(db, familyId, id) || onShelf(db, familyId, parent_id!);

/** Whether a book with a barcode is what the family has listed as a volume of its box. */
function isVolume(service: Service, familyId: string, book: Book, volume: Book): boolean {
  if (book.kind !== 'single' || volume.kind !== 'volume') return false;
  const isbn = isbnOn(service, familyId, volume);
  return (
    !isNumber(volume.title) &&
    // Two volumes may be called alike, and another edition is a book of its own.
    (!isbn || !book.isbn || isbn === book.isbn) &&
    mayShareAuthor(book, volume) &&
    isOfSeries(service, book, volume) &&
    hasBox(service, familyId, volume)
  );
}

/** What one title has before the other is what the box is called. */
function isOfSeries({ db }: Service, book: Book, volume: Book): boolean {
  if (book.title_key === volume.title_key) return true;
  const longer = book.part_key === volume.title_key ? book : volume;
  const { series } = inSeries(longer.title)!;
  return !!getBook(db, volume.parent_id!)?.title_key?.includes(series);
}

/**
 * Two families may have had one book under two ids; where one of them has split it, it is a set. What one of
 * them has said of it stays, but of an invented one the service knows best.
 */
function isEqual(book: Book, other: Book): boolean {
  if (book.isbn === null || book.isbn !== other.isbn) return false;
  if (book.kind === 'volume' || other.kind === 'volume') return false;
  if (book.kind !== other.kind) return other.kind === 'set';
  const [own, others] = isInvented(other) ? [book, other] : [other, book];
  return own.family_id !== null && others.family_id === null;
}

function join(service: Service, familyId: string, goes: Book, stays: Book): void {
  const { db } = service;
  const before = shelfRow(db, familyId, stays.id);
  mergeBook(service, familyId, goes.id, stays.id);
  const comes = before?.deleted !== 0 && onShelf(db, familyId, stays.id);
  if (!comes || stays.kind !== 'set') return;
  if (before) bringAgain(service, familyId, stays.id, valuesOf(before));
  else bringVolumes(service, familyId, stays.id);
}

/** Where the family knows one of these books under another id, too, they become one. */
export function joinKnownTwice(service: Service, familyId: string, bookIds: string[]): void {
  const { db } = service;
  const pairs = db.all<{ one: string; other: string }>(ALIKE, familyId, JSON.stringify(bookIds));
  for (const { one, other } of pairs) {
    // An earlier pair may have changed them.
    if ([one, other].some((id) => bookBehind(service, familyId, id) !== id)) continue;
    const [a, b] = [getBook(db, one)!, getBook(db, other)!];
    for (const [goes, stays] of [
      [a, b],
      [b, a],
    ] as const) {
      // The service's own lists name those of its catalogue.
      if (goes.meta_source === 'catalog') continue;
      if (isVolume(service, familyId, goes, stays) || isEqual(goes, stays)) {
        join(service, familyId, goes, stays);
      }
    }
  }
}

const NEWS = `SELECT book_id FROM known_books WHERE family_id = ?1 AND rev > ?2
  UNION SELECT book_id FROM rows WHERE family_id = ?1 AND rev > ?2 AND tab = 'family_books'`;

const AGAIN = `SELECT client_id AS goes, a.book_id AS stays FROM book_aliases a
  JOIN known_books k ON k.family_id = a.family_id AND k.book_id = client_id
  WHERE a.family_id = ? AND a.rev IS NOT NULL`;

/** The same for all that has come to the family, or has got its name, since a phone last heard of it. */
export function joinNewDoubles(service: Service, familyId: string, since: number): void {
  const { db } = service;
  const news = db.all<{ book_id: string }>(NEWS, familyId, since);
  if (news.length === 0) return;
  // A family that has joined this one had the book under everybody's id.
  for (const { goes, stays } of db.all<{ goes: string; stays: string }>(AGAIN, familyId)) {
    join(service, familyId, getBook(db, goes)!, getBook(db, stays)!);
  }
  const bookIds = news.map(({ book_id }) => book_id);
  joinKnownTwice(service, familyId, bookIds);
}
