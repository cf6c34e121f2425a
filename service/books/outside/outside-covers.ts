import { setTimeout as sleep } from 'node:timers/promises';

import { drawPhoto, keepPhoto, redraw } from '../../core/photos';
import { type Service } from '../../core/service';
import { updateBook } from '../catalogue';
import { fetchPicture } from './open-library';
import { outsideWork } from './outside-work';

const AGAIN_MS = 10 * 60_000;
const MOST_FAILURES = 5;
const LARGEST = 900;

/**
 * Fetches the covers of books, one at a time. The newest come first, since somebody may be looking
 * at them, and those that couldn't be fetched before come last. They come from another server than
 * the names, so no name waits for a cover.
 */
export const covers = outsideWork(AGAIN_MS, async (service, library) => {
  const { db, now } = service;
  const start = now();
  const wanted = `SELECT isbn, picture FROM outside_books WHERE picture IS NOT NULL AND at > ?
    ORDER BY at DESC LIMIT 1`;
  const next = () => db.get<{ isbn: string; picture: number }>(wanted, -start);
  let failures = 0;
  for (let cover = next(); cover && failures < MOST_FAILURES; cover = next()) {
    const { isbn, picture } = cover;
    db.run('UPDATE outside_books SET at = ? WHERE isbn = ?', -now(), isbn);
    try {
      await keepCover(service, isbn, await fetchPicture(library, picture));
    } catch {
      failures += 1;
    }
    if (library.closing.aborted) return;
    await sleep(library.pause, undefined, { ref: false });
  }
  if (failures > 0) throw new Error('Some covers are still to be fetched');
});

/** Keeps the cover of a book. Without a usable picture, the book stays without one. */
async function keepCover(service: Service, isbn: string, image: Buffer | null): Promise<void> {
  const { db } = service;
  const cover = image && (await redraw('covers', image).catch(() => null));
  const drawn = cover && (await drawPhoto(cover, LARGEST));
  db.transaction(() => {
    const cover_url = drawn && keepPhoto(service, 'covers', null, drawn);
    const kept = 'UPDATE outside_books SET picture = NULL, cover_url = ? WHERE isbn = ?';
    db.run(kept, cover_url, isbn);
    if (!cover_url) return;
    const bare =
      'SELECT id FROM books WHERE isbn = ? AND cover_url IS NULL AND merged_into IS NULL';
    for (const { id } of db.all<{ id: string }>(bare, isbn)) updateBook(db, id, { cover_url });
  });
}
