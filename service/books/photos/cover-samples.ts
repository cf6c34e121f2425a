import { type CoverSample } from '@/api/wire/scanning';

import { type Callers } from '../../core/callers';
import { dropPhoto, readImage, savePhoto } from '../../core/photos';
import { missing } from '../../core/refusal';
import { newId, type Service } from '../../core/service';
import { getBook, updateBook } from '../catalogue';
import { contribute } from '../ledger';
import { theBook } from '../shelf';

export const COVER_SAMPLES_SCHEMA = `
CREATE TABLE IF NOT EXISTS cover_samples (
  id TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  book_id TEXT NOT NULL,
  cover_url TEXT
);
`;

/** Photos by which a family knew a book: one of its own books without a cover gets it as such. */
export function coverSampleRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  member.upload<CoverSample>('/books/:id/cover-sample', async ({ who, param, body }) => {
    const { id, cover_url, family_id } = theBook(service, who, param('id'));
    const sample_id = newId(service);
    const image = await readImage(who, body);
    const isWanted = !cover_url && family_id === who.familyId;
    const keeps = isWanted && body.text('source', 40) !== 'scan_frame';
    const photo = keeps ? await savePhoto(service, 'covers', who.familyId, image, 900) : null;
    return db.transaction(() => {
      // Of several photos that come at once, the first one stays.
      const saved = getBook(db, id)?.cover_url ? null : photo;
      db.run('INSERT INTO cover_samples VALUES (?, ?, ?, ?)', sample_id, who.familyId, id, saved);
      if (saved) {
        updateBook(db, id, { cover_url: saved });
        contribute(service, who, 'cover_shared', { bookId: id });
      } else dropPhoto(service, photo);
      return { sample_id, cover_url: saved };
    });
  });

  /** The photo showed another book. */
  member.delete('/books/cover-samples/:id', ({ who, param }) => {
    const sample = db.get<{ book_id: string; cover_url: string | null }>(
      'SELECT book_id, cover_url FROM cover_samples WHERE id = ? AND family_id = ?',
      param('id'),
      who.familyId,
    );
    if (!sample) throw missing('not_found');
    const { book_id: bookId, cover_url } = sample;
    db.transaction(() => {
      if (cover_url && getBook(db, bookId)?.cover_url === cover_url) {
        updateBook(db, bookId, { cover_url: null });
      }
      dropPhoto(service, cover_url);
      db.run('DELETE FROM cover_samples WHERE id = ?', param('id'));
    });
  });
}
