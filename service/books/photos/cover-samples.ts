/*
 * Two routes put a family's photo on a book and take it back, tied together by the `sample_id`
 * that the upload returns. The upload saves the photo before its transaction and leaves the choice
 * to `keepAsCover`. The deletion clears the photo from the shelf row and the book before it drops
 * the photo and the sample.
 */
import { type CoverSample } from '@/api/wire/scanning';

import { type Callers } from '../../core/callers';
import { dropPhoto, readImage, savePhoto } from '../../core/photos';
import { missing } from '../../core/refusal';
import { patchRow, valuesOf } from '../../core/rows';
import { newId, type Service } from '../../core/service';
import { updateBook } from '../catalogue';
import { shelfRow, theBook } from '../shelf';
import { keepAsCover } from './keep-cover';

/**
 * Photos by which a family has recognised a book. If the book has no cover, it gets the photo, for
 * this family alone.
 */
export function coverSampleRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  member.upload<CoverSample>('/books/:id/cover-sample', async ({ who, param, body }) => {
    const { familyId } = who;
    const { cover_url } = theBook(service, who, param('id'));
    const sample_id = newId(service);
    const image = await readImage(who, body);
    const keeps = !cover_url && body.text('source', 40) !== 'scan_frame';
    const photo = keeps ? await savePhoto(service, 'covers', familyId, image, 900) : null;
    // This id has no row in `cover_samples`, and neither has that of a photo that lost to an
    // earlier one, so a deletion by it ends in `not_found`.
    if (!photo) return { sample_id, cover_url: null };
    return db.transaction(() => {
      // Of several photos that come at once, the first one stays.
      const book = theBook(service, who, param('id'));
      const isKept = keepAsCover(service, who, book, photo, { sampleId: sample_id });
      if (!isKept) dropPhoto(service, photo);
      return { sample_id, cover_url: isKept ? photo : null };
    });
  });

  /** Takes back a photo that turned out to show another book. */
  member.delete('/books/cover-samples/:id', ({ who, param }) => {
    const { familyId } = who;
    const sample = db.get<{ book_id: string; cover_url: string | null }>(
      'SELECT book_id, cover_url FROM cover_samples WHERE id = ? AND family_id = ?',
      ...[param('id'), familyId],
    );
    if (!sample) throw missing('not_found');
    const { cover_url } = sample;
    db.transaction(() => {
      const book = theBook(service, who, sample.book_id);
      const row = shelfRow(db, familyId, book.id);
      // The row is cleared only while it still shows this very photo, so a cover that was hung
      // later stays.
      if (row && cover_url && valuesOf(row).cover_url === cover_url) {
        patchRow(service, familyId, 'family_books', row.id, { cover_url: null });
      }
      if (cover_url && book.cover_url === cover_url) updateBook(db, book.id, { cover_url: null });
      dropPhoto(service, cover_url);
      db.run('DELETE FROM cover_samples WHERE id = ?', param('id'));
    });
  });
}
