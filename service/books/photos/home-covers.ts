import { type Service } from '../../core/service';
import { bookFor } from '../catalogue';
import { glanceAt, likeness, type Seen, SURE } from './recognise';

const MOST = 5;

type Cover = { book_id: string; path: string; looks: Uint8Array | null };

/** The covers of a family's books, also of those that are away: they may be back. */
const coversOf = ({ db }: Service, familyId: string) =>
  db.all<Cover>(
    `SELECT r.book_id, p.path, p.looks
     FROM rows r JOIN books b ON b.id = r.book_id
       JOIN photos p ON p.path IN (b.cover_url, r.data ->> 'cover_url')
     WHERE r.family_id = ? AND r.tab = 'family_books' AND b.merged_into IS NULL
       AND (r.deleted = 0 OR r.data ->> 'away_reason' IS NOT NULL)
       AND (p.family_id IS NULL OR p.family_id = r.family_id)`,
    familyId,
  );

/** The colours by which a cover is compared. They are worked out the first time, and then kept. */
async function looksOf({ db }: Service, { path, looks }: Cover): Promise<Uint8Array | null> {
  if (looks) return looks;
  const photo = db.get<{ thumb: Uint8Array }>('SELECT thumb FROM photos WHERE path = ?', path);
  const seen = photo && (await glanceAt(Buffer.from(photo.thumb)));
  if (!seen) return null;
  db.run('UPDATE photos SET looks = ? WHERE path = ?', seen, path);
  return seen;
}

/** Books of the family whose covers a photo may show, the closest first. */
export async function booksAtHome(service: Service, familyId: string, { views, unclear }: Seen) {
  if (unclear) return [];
  const likely = new Map<string, number>();
  for (const cover of coversOf(service, familyId)) {
    const looks = await looksOf(service, cover);
    const like = looks ? likeness(views, looks) : 0;
    if (like >= Math.max(SURE, likely.get(cover.book_id) ?? 0)) likely.set(cover.book_id, like);
  }
  return [...likely]
    .sort(([, one], [, other]) => other - one)
    .slice(0, MOST)
    .flatMap(([id]) => bookFor(service.db, familyId, id) ?? []);
}
