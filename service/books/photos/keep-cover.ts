import { leavePhotoLater } from '../../core/leave-photo';
import { patchRow, type Row, valuesOf } from '../../core/rows';
import { newId, type Service } from '../../core/service';
import { type Book, getBook, updateBook } from '../catalogue';
import { bookBehind } from '../find-book';
import { contribute, type Contributor } from '../ledger';
import { ownCopy } from '../same-book/merge-books';
import { realBook } from '../outside/outside-books';
import { coverRow, keepPhotoAtHome } from '../shelf';

/** Photos by which families have recognised a book. Each `waits` until the book is on the shelf. */
export const COVER_SAMPLES_SCHEMA = `
CREATE TABLE IF NOT EXISTS cover_samples (
  id TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  book_id TEXT NOT NULL,
  cover_url TEXT,
  waits INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS cover_samples_waiting ON cover_samples (family_id) WHERE waits = 1;
`;

/**
 * Changes the cover that the family sees on a book or a set. The photo that was there is deleted,
 * unless another book shows it.
 */
export const hangCover = (service: Service, row: Row, cover_url: string | null) =>
  service.db.transaction(() => {
    leavePhotoLater(service, valuesOf(row).cover_url, 0);
    patchRow(service, row.family_id, row.tab, row.id, { cover_url });
    return { cover_url };
  });

/**
 * The photo of a book becomes the cover that this family sees. Other families may have the book, so
 * the photo goes on the family's own shelf row. False when the book has a cover already, and nobody
 * has chosen this photo (`isChosen`).
 */
export function keepAsCover(
  service: Service,
  who: Contributor,
  book: Book,
  photo: string,
  { isChosen = false, sampleId = newId(service) } = {},
): boolean {
  const { familyId } = who;
  const row = coverRow(service, familyId, book.id);
  const isBare = !book.cover_url && !(row && valuesOf(row).cover_url);
  if (!isBare && !isChosen) return false;
  if (isBare) contribute(service, who, 'cover_shared', { bookId: book.id });
  if (isChosen && row) {
    hangCover(service, row, photo);
    return true;
  }
  const sample = [sampleId, familyId, book.id, photo];
  service.db.run(
    'INSERT INTO cover_samples (id, family_id, book_id, cover_url, waits) VALUES (?, ?, ?, ?, 1)',
    ...sample,
  );
  if (isChosen) ownCopy(service, familyId, book, { cover_url: photo });
  // The next sync may put a shared book on the shelf, so the photo waits for that sync. If the book
  // isn't there even then, the family gets its own copy of the book, with the photo.
  else if (row || book.family_id) hangCovers(service, familyId);
  return true;
}

/**
 * Puts the waiting photos where they belong. Once a book is on the shelf, its row there shows the
 * photo, and the family can remove the photo. Until then, the family's own copy of the book shows it.
 * If the book has another cover by now, as after a merge with another book, the photo isn't used.
 */
export function hangCovers(service: Service, familyId: string): void {
  const { db } = service;
  const unsettled = `SELECT s.id, s.book_id, s.cover_url AS photo FROM cover_samples s
    JOIN photos p ON p.path = s.cover_url JOIN books b ON b.id = s.book_id
    LEFT JOIN rows r ON r.book_id = b.id AND r.family_id = s.family_id AND r.tab = 'family_books'
      AND (r.deleted = 0 OR r.data ->> 'away_reason' IS NOT NULL)
    WHERE s.family_id = ? AND s.waits = 1 AND (r.id IS NOT NULL OR b.cover_url IS NOT s.cover_url)`;
  for (const { id, book_id, photo } of db.all<Record<string, string>>(unsettled, familyId)) {
    const book = getBook(db, bookBehind(service, familyId, book_id!))!;
    const isWanted = !book.cover_url || book.cover_url === photo;
    if (isWanted && !coverRow(service, familyId, book.id)) {
      ownCopy(service, familyId, book, { cover_url: photo });
      continue;
    }
    if (isWanted) keepPhotoAtHome(service, familyId, book.id, photo!);
    if (book.cover_url === photo) {
      const { cover_url = null }: Partial<Book> = realBook(service, book.isbn) ?? {};
      updateBook(db, book.id, { cover_url });
    }
    db.run('UPDATE cover_samples SET waits = 0 WHERE id = ?', id!);
    leavePhotoLater(service, photo);
  }
}
