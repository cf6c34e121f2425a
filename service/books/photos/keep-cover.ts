import { leavePhotoLater } from '../../core/leave-photo';
import { valuesOf } from '../../core/rows';
import { newId, type Service } from '../../core/service';
import { type Book, getBook } from '../catalogue';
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

const LONGEST_DAYS = 30;

function hang(service: Service, familyId: string, { id, cover_url }: Book, photo: string): boolean {
  if (cover_url) return false;
  keepPhotoAtHome(service, familyId, id, photo);
  const row = shelfRow(service.db, familyId, id);
  return Boolean(row && valuesOf(row).cover_url === photo);
}

/**
 * The photo of a book without a cover becomes the one that this family sees: it stays with the family's place on the
 * shelf, since others may have the book, too. A book that has yet to come there gets it then. Null where the
 * photo isn't wanted.
 */
export function keepAsCover(
  service: Service,
  familyId: string,
  book: Book,
  photo: string,
  sampleId = newId(service),
): 'hangs' | 'waits' | null {
  const { db } = service;
  const waits = !book.cover_url && !shelfRow(db, familyId, book.id);
  if (!waits && !hang(service, familyId, book, photo)) return null;
  const sample = [sampleId, familyId, book.id, photo, Number(waits)];
  db.run('INSERT INTO cover_samples VALUES (?, ?, ?, ?, ?)', ...sample);
  if (waits) leavePhotoLater(service, photo, LONGEST_DAYS);
  return waits ? 'waits' : 'hangs';
}

/** Gives the books that have come to the shelf since the photos that wait for them. */
export function hangCovers(service: Service, familyId: string): void {
  const { db } = service;
  const come = `SELECT s.id, s.book_id, s.cover_url FROM cover_samples s
    JOIN photos p ON p.path = s.cover_url
    JOIN rows r ON r.book_id = s.book_id AND r.family_id = s.family_id AND r.tab = 'family_books'
    WHERE s.family_id = ? AND s.waits = 1`;
  for (const { id, book_id, cover_url } of db.all<Record<string, string>>(come, familyId)) {
    hang(service, familyId, getBook(db, book_id!)!, cover_url!);
    db.run('UPDATE cover_samples SET waits = 0 WHERE id = ?', id!);
  }
}
