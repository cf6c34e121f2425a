import { leavePhotoLater } from '../../core/leave-photo';
import { valuesOf } from '../../core/rows';
import { newId, type Service } from '../../core/service';
import { type Book, getBook, updateBook } from '../catalogue';
import { bookBehind } from '../find-book';
import { contribute, type Contributor } from '../ledger';
import { ownCopy } from '../merge-books';
import { realBook } from '../outside/outside-books';
import { keepPhotoAtHome, shelfRow } from '../shelf';

/** Photos by which families knew a book, those that wait for it to come to the shelf among them. */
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
 * The photo of a book without a cover becomes the one that this family sees, since others may have the book,
 * too: it hangs on the family's place on the shelf. False where the photo isn't wanted.
 */
export function keepAsCover(
  service: Service,
  who: Contributor,
  book: Book,
  photo: string,
  sampleId = newId(service),
): boolean {
  const { db } = service;
  const { familyId } = who;
  const row = shelfRow(db, familyId, book.id);
  if (book.cover_url || (row && valuesOf(row).cover_url)) return false;
  db.run('INSERT INTO cover_samples VALUES (?, ?, ?, ?, 1)', sampleId, familyId, book.id, photo);
  contribute(service, who, 'cover_shared', { bookId: book.id });
  // Everybody's may come to the shelf with the next sync; else it gets a copy then.
  if (row || book.family_id) hangCovers(service, familyId);
  return true;
}

/** The photo that somebody has chosen for a book which isn't on the shelf yet. */
export function carryCover(service: Service, familyId: string, book: Book, photo: string): void {
  const { id } = ownCopy(service, familyId, book, { cover_url: photo });
  const sample = [newId(service), familyId, id, photo];
  service.db.run('INSERT INTO cover_samples VALUES (?, ?, ?, ?, 1)', ...sample);
}

/**
 * Until a book is on the shelf, where its photo can be taken back, one of the family's own carries it. Whatever
 * else the book has become meanwhile may have a cover.
 */
export function hangCovers(service: Service, familyId: string): void {
  const { db } = service;
  const unsettled = `SELECT s.id, s.book_id, s.cover_url AS photo FROM cover_samples s
    JOIN photos p ON p.path = s.cover_url JOIN books b ON b.id = s.book_id
    LEFT JOIN rows r ON r.book_id = b.id AND r.family_id = s.family_id AND r.tab = 'family_books'
    WHERE s.family_id = ? AND s.waits = 1 AND (r.id IS NOT NULL OR b.cover_url IS NOT s.cover_url)`;
  for (const { id, book_id, photo } of db.all<Record<string, string>>(unsettled, familyId)) {
    const book = getBook(db, bookBehind(service, familyId, book_id!))!;
    const isWanted = !book.cover_url || book.cover_url === photo;
    if (isWanted && !shelfRow(db, familyId, book.id)) {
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
