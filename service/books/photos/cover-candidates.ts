import { type CoverCandidate } from '@/api/wire/scanning';

import { type Db } from '../../core/database';
import { type Service } from '../../core/service';
import { type Book, getBook, HERE, isNameless } from '../catalogue';
import { atHome, homeCover } from '../shelf';
import { titleKey } from '../title-keys';

/** A book as it is offered for a photographed cover, which shows the book `seen`. */
export function toCandidate(
  service: Service,
  familyId: string,
  book: Book,
  seen: Pick<Book, 'id' | 'work'> | null,
): CoverCandidate {
  const { id, title, author, publisher, isbn, kind, volume_no, work } = book;
  const home = atHome(service, familyId, id);
  return {
    book_id: id,
    title,
    author,
    publisher,
    cover_url: homeCover(service, familyId, id) ?? book.cover_url,
    isbn,
    kind,
    volume_no,
    set_title: book.parent_id ? getBook(service.db, book.parent_id)!.title : null,
    claims_volume: kind === 'volume' && !isbn,
    on_shelf: home === 'shelf',
    away: home === 'away',
    other_edition: Boolean(seen?.work && seen.work === work && id !== seen.id),
  };
}

/**
 * The books to choose from when a cover alone doesn't decide: the same work may have several
 * editions, the book in hand may have a barcode that none of them has yet, or the model may have
 * misread the cover.
 */
export function candidatesFor(
  service: Service,
  familyId: string,
  seen: Book,
  hasOwnBarcode: boolean,
): CoverCandidate[] {
  if (isNameless(seen)) return [];
  const others = service.db.all<Book>(
    `SELECT * FROM books WHERE ${HERE} AND (work = ? OR title = ?) AND id <> ?`,
    ...[familyId, seen.work, seen.title, seen.id],
  );
  if (others.length === 0 && !hasOwnBarcode) return [];
  return [seen, ...others].map((book) => toCandidate(service, familyId, book, seen));
}

const MOST = 5;

/** The books that a family may find whose title begins like this, the closest first. */
export const titledSo = (db: Db, familyId: string, beginning: string): Book[] =>
  titleKey(beginning)
    ? db.all<Book>(
        `SELECT * FROM books
         WHERE ${HERE} AND title_key >= ?2 AND title_key < ?2 || char(0x10FFFF)
         ORDER BY title_key, family_id IS NULL LIMIT ?3`,
        ...[familyId, titleKey(beginning), MOST],
      )
    : [];
