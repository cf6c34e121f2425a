import { patchRow } from '../core/rows';
import { type Service } from '../core/service';

const HAS_NEWS = `SELECT 1 FROM rows
  WHERE family_id = ? AND rev > ? AND tab IN ('family_sets', 'family_books') LIMIT 1`;

const LEFT_BOOKS = `SELECT id FROM rows
  WHERE family_id = ?1 AND tab = 'family_books' AND data ->> 'set_id' IN (
    SELECT id FROM rows WHERE family_id = ?1 AND tab = 'family_sets' AND deleted = 1)`;

/**
 * Somebody may put books into a set of the family's own while somebody else dissolves it. Such
 * books leave the set here.
 */
export function leaveGoneSets(service: Service, familyId: string, since: number): void {
  const { db } = service;
  if (!db.get(HAS_NEWS, familyId, since)) return;
  for (const { id } of db.all<{ id: string }>(LEFT_BOOKS, familyId)) {
    patchRow(service, familyId, 'family_books', id, { set_id: null });
  }
}
