import { deleteLocalPhoto, writeLocalPhoto } from '@/lib/location-photo-files';

import { getDb, type Sql } from './db';

/** Values of `uploaded` for a place's picture: 0 while it waits, then one of these. */
const UPLOADED = 1;
const GAVE_UP = 2;

/** Keeps the picture as a file, or in the table if no file can be written. */
export async function saveLocalPhoto(db: Sql, locationId: string, base64: string): Promise<void> {
  const written = await writeLocalPhoto(locationId, base64);
  await db.run(`INSERT INTO location_photos (location_id, image) VALUES (?, ?)`, [
    locationId,
    written ? '' : base64,
  ]);
}

export interface PendingPhoto {
  location_id: string;
  /** Empty when the picture is in its file. */
  image: string;
}

/** The waiting pictures whose place the service knows already. */
export async function listPendingLocationPhotos(): Promise<PendingPhoto[]> {
  const db = await getDb();
  return db.getAll<PendingPhoto>(
    `SELECT p.location_id, p.image FROM location_photos p
     JOIN book_locations l ON l.id = p.location_id AND l.deleted = 0 AND l.rev > 0
     WHERE p.uploaded = 0`,
  );
}

async function settle(locationId: string, state: number): Promise<void> {
  const db = await getDb();
  await db.run(`UPDATE location_photos SET uploaded = ? WHERE location_id = ?`, [
    state,
    locationId,
  ]);
}

export const markLocationPhotoUploaded = (locationId: string) => settle(locationId, UPLOADED);

/** For a picture that the service has refused for good. It stays on this phone. */
export const markLocationPhotoGaveUp = (locationId: string) => settle(locationId, GAVE_UP);

/**
 * The service has lost what it got after this revision. Marks the pictures that may have been lost,
 * so that they are uploaded again.
 */
export async function sendPhotosAgain(tx: Sql, rev: number): Promise<void> {
  await tx.run(
    `UPDATE location_photos SET uploaded = 0
     WHERE uploaded = ? AND location_id IN
       (SELECT id FROM book_locations WHERE rev > ? OR photo_url IS NULL)`,
    [UPLOADED, rev],
  );
}

/** For a picture whose file is gone. */
export async function forgetLocalPhoto(locationId: string): Promise<void> {
  const db = await getDb();
  await db.run(`DELETE FROM location_photos WHERE location_id = ?`, [locationId]);
}

/** Deletes the pictures of deleted places, and their files once the transaction is committed. */
export async function dropLocationPhotos(db: Sql, locationIds: string[]): Promise<void> {
  await db.run(
    `DELETE FROM location_photos WHERE location_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(locationIds)],
  );
  for (const id of locationIds) db.afterCommit(() => deleteLocalPhoto(id));
}
