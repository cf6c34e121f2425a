import { type Member } from '../core/callers';
import { type PhotoFolder } from '../core/photos';
import { type Service } from '../core/service';

/** A phone writes its words' photos itself, and could name a room's there. */
const FOLDERS: Record<string, PhotoFolder> = {
  book_locations: 'location_photos',
  family_vocab: 'word_photos',
};

/** The photo of a page goes with the last word that was found on it, a place's with the place. */
export function leavePhoto({ db }: Service, { familyId }: Member, tab: string, path: string): void {
  if (!path.startsWith(`/${FOLDERS[tab]}/`)) return;
  db.run(
    `DELETE FROM photos WHERE path = ? AND family_id = ? AND NOT EXISTS (
       SELECT 1 FROM rows WHERE family_id = photos.family_id AND tab = 'family_vocab'
         AND deleted = 0 AND data ->> 'photo_url' = path)`,
    ...[path, familyId],
  );
}
