import { type Member } from './callers';
import { type Endings, startLater } from './later';
import { dropPhoto, type PhotoFolder } from './photos';
import { type Service } from './service';

/**
 * The folder in which each table's photos lie. Phones write the address of a word's photo
 * themselves, and could name the photo of a place instead: that one must not be deleted
 * with the word.
 */
const FOLDERS: Record<string, PhotoFolder> = {
  book_locations: 'location_photos',
  family_vocab: 'word_photos',
};

/**
 * Deletes the photo that a row has shown: a place's photo with the place, and the photo of a page
 * once no word is left that was found on it.
 */
export function leavePhoto({ db }: Service, { familyId }: Member, tab: string, path: string): void {
  if (!path.startsWith(`/${FOLDERS[tab]}/`)) return;
  db.run(
    `DELETE FROM photos WHERE path = ? AND family_id = ? AND NOT EXISTS (
       SELECT 1 FROM rows WHERE family_id = photos.family_id AND tab = 'family_vocab'
         AND deleted = 0 AND data ->> 'photo_url' = path)`,
    ...[path, familyId],
  );
}

const DAY_MS = 86_400_000;

/** Deletes the photo after `days`, unless a book, set, child or word shows it by then. */
export function leavePhotoLater(
  service: Pick<Service, 'db' | 'now'>,
  path: unknown,
  days = 7,
): void {
  if (typeof path === 'string') startLater(service, 'left-photo', path, days * DAY_MS);
}

export const LEFT_PHOTO_ENDINGS: Endings = {
  'left-photo'(service, path) {
    const { db } = service;
    const photo = db.get<{ family_id: string }>(
      'SELECT family_id FROM photos WHERE path = ?',
      path,
    );
    // The photo may be the cover of a book that isn't on the shelf yet.
    const carried = 'SELECT 1 FROM books WHERE cover_url = ? AND merged_into IS NULL';
    if (!photo || db.get(carried, path)) return;
    const named = `family_id = ? AND instr(data, ?)
      AND tab IN ('children', 'family_books', 'family_sets', 'family_vocab')`;
    const names = [photo.family_id, path];
    // A book that was returned, given away or lost may come back at any time, and keeps its photo.
    const shown = `${named} AND (deleted = 0 OR data ->> 'away_reason' IS NOT NULL)`;
    if (db.get(`SELECT 1 FROM rows WHERE ${shown}`, ...names)) return;
    dropPhoto(service, path);
    const forget = `UPDATE rows SET data = replace(data, json_quote(?), 'null') WHERE ${named}`;
    db.run(forget, path, ...names);
  },
};
