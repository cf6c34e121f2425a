import { PENDING_TITLE } from '@/lib/book-title';

import { valuesOf } from '../../core/rows';
import { type Service } from '../../core/service';
import { bringAgain, bringVolumes } from '../bring-home';
import { type Book, getBook, isInvented, MAY_HAVE } from '../catalogue';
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

/** Pairs some books with those that the family knows by the same title, with or without the series in it. */
const ALIKE = (['?1', 'NULL'] as const)
  .flatMap((whose) => [
    sharing('title_key', 'title_key', whose),
    sharing('title_key', 'part_key', whose),
    sharing('part_key', 'title_key', whose),
  ])
  .join(' UNION ALL ')
  .concat(' ORDER BY no');

/**
 * Whether the family has the volume's box. If it has only looked at the box in the app, its single book
 * isn't merged with the volume.
 */
const hasBox = ({ db }: Service, familyId: string, { id, family_id, parent_id }: Book): boolean =>
  family_id !== null || onShelf(db, familyId, id) || onShelf(db, familyId, parent_id!);

/** Whether a single book is this volume of a box that the family has. */
function isVolume(service: Service, familyId: string, book: Book, volume: Book): boolean {
  if (book.kind !== 'single' || volume.kind !== 'volume') return false;
  const isbn = isbnOn(service, familyId, volume);
  return (
    !isNumber(volume.title) &&
    // With different numbers, they are two volumes of the same title, or two editions.
    (!isbn || !book.isbn || isbn === book.isbn) &&
    mayShareAuthor(book, volume) &&
    isOfSeries(service, book, volume) &&
    hasBox(service, familyId, volume)
  );
}

/**
 * Whether the titles are the same, or differ only by the name of a series before one of them. The box
 * must then be named after that series.
 */
function isOfSeries({ db }: Service, book: Book, volume: Book): boolean {
  if (book.title_key === volume.title_key) return true;
  const longer = book.part_key === volume.title_key ? book : volume;
  const { series } = inSeries(longer.title)!;
  return !!getBook(db, volume.parent_id!)?.title_key?.includes(series);
}

/**
 * Whether `book` gives way to `other`, which has the same ISBN. If one of them was split into volumes,
 * the set stays. Otherwise the family's own book stays, with what was said of it, unless the shared one
 * is invented.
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

/** Merges those of these books that the family also knows under another id. */
export function joinKnownTwice(service: Service, familyId: string, bookIds: string[]): void {
  const { db } = service;
  const pairs = db.all<{ one: string; other: string }>(ALIKE, familyId, JSON.stringify(bookIds));
  for (const { one, other } of pairs) {
    // One of the two may have been merged already, as part of an earlier pair.
    if ([one, other].some((id) => bookBehind(service, familyId, id) !== id)) continue;
    const [a, b] = [getBook(db, one)!, getBook(db, other)!];
    for (const [goes, stays] of [
      [a, b],
      [b, a],
    ] as const) {
      // An invented book never gives way, since the service's own book lists name it.
      if (isInvented(goes)) continue;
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

/** Merges the doubles of books that have come to the family, or have changed, since a phone's last sync. */
export function joinNewDoubles(service: Service, familyId: string, since: number): void {
  const { db } = service;
  const news = db.all<{ book_id: string }>(NEWS, familyId, since);
  if (news.length === 0) return;
  // A family that has joined this family may have brought back a shared book in whose place this family
  // has another book.
  for (const { goes, stays } of db.all<{ goes: string; stays: string }>(AGAIN, familyId)) {
    join(service, familyId, getBook(db, goes)!, getBook(db, stays)!);
  }
  const bookIds = news.map(({ book_id }) => book_id);
  joinKnownTwice(service, familyId, bookIds);
}
