import { type SyncRequest } from '@/api/wire/sync';

import {
  bringAgain,
  bringNewVolumes,
  bringVolumes,
  cameWithParts,
  hadParts,
} from '../books/bring-home';
import { findOnShelf, noteScanned, replaceAtHome } from '../books/same-book/any-edition';
import { onShelf } from '../books/shelf';
import { type Member } from '../core/callers';
import { Fields, type FieldsOf } from '../core/fields';
import { Refusal } from '../core/refusal';
import { type Values } from '../core/rows';
import { type Service } from '../core/service';
import { isAllowed } from '../family/rights';
import { placeBook } from './pending-books';
import {
  findPush,
  keepPush,
  LONGEST_NAME,
  nothingPushed,
  type Pushed,
  signInRev,
  type Unheard,
} from './pushes';
import { TABLES } from './tables';
import { takeRow } from './take-row';

const MAX_ROWS = 1000;

/** Takes over what was changed on a phone, row by row. */
export function takePush(
  service: Service,
  who: Member,
  body: FieldsOf<SyncRequest>,
  unheard: Unheard,
): Pushed {
  const pushId = body.text('push_id', LONGEST_NAME);
  if (!pushId) return nothingPushed();
  const known = findPush(service, who, pushId);
  if (known) return known;

  const pushed = nothingPushed();
  for (const pending of body.records('pending_books', 5000)) {
    if (!pending.cut('id', 64)) continue;
    const { id, isbn, bookId, ambiguous } = placeBook(service, who.familyId, pending);
    pushed.id_map.books[id] = bookId;
    const asked = unheard.questions.find(({ client_id }) => client_id === id);
    if (ambiguous || asked) {
      pushed.ambiguous_books.push({ ...asked, client_id: id, book_id: bookId, isbn });
    }
  }
  const changes = new Fields(body.raw('changes'));
  const push = { service, who, pushed, unheard, signInRev: signInRev(service, who) };
  let left = MAX_ROWS;
  for (const tab of Object.keys(TABLES)) {
    const rows = changes.records(tab, MAX_ROWS);
    left -= rows.length;
    if (left < 0) throw new Refusal(413, 'sync_push_too_large');
    // No phone sends a row twice in one push. If one did, the last one would count.
    const byId = new Map(rows.map((row) => [row.cut('id', 64), row]));
    byId.delete('');
    for (const row of byId.values()) takeRow(push, tab, row);
  }
  for (const question of pushed.ambiguous_books) {
    question.at_home ??= wasAtHome(service, who, pushed, question.book_id);
  }
  for (const { tab, after } of pushed.changed) {
    if (tab === 'family_book_facts' && after.field === 'scanned_isbn') {
      noteScanned(service, who.familyId, String(after.book_id), String(after.value));
    }
  }
  // A scanned book may be at home already, known by its title alone. Then the two become one.
  const mayShelve = isAllowed(service, who, 'inventory');
  for (const { tab, before, after, comes } of pushed.changed) {
    const bookId = after.book_id as string;
    if (tab === 'family_books' && comes) replaceAtHome(service, who.familyId, bookId);
    // If a reading is moved to another book, that one counts as read only now.
    const isRead = tab === 'reading_logs' && (comes || (before && before.book_id !== bookId));
    if (isRead && !mayShelve) findOnShelf(service, who.familyId, bookId);
  }
  fillNewSets(service, who, pushed);
  keepPush(service, who, pushId, pushed);
  return pushed;
}

/**
 * Whether a book was at home before it was scanned. It wasn't if this push has put it on the shelf,
 * even if the same push had taken it off before.
 */
const wasAtHome = ({ db }: Service, who: Member, { changed }: Pushed, bookId: string): boolean =>
  onShelf(db, who.familyId, bookId) &&
  !changed.some(
    ({ tab, after, comes }) => tab === 'family_books' && comes && after.book_id === bookId,
  );

/**
 * With a set, a phone only sends the volumes that it knows. It may not know all of them, or not
 * even that a book which it has scanned offline is a set. The missing volumes are added here.
 */
function fillNewSets(service: Service, { familyId }: Member, { id_map, changed }: Pushed): void {
  const found = new Set(
    Object.entries(id_map.books).flatMap(([sent, id]) => (sent === id ? [] : id)),
  );
  const knewParts = (setId: string, before: Values | null) =>
    (before ? hadParts : cameWithParts)(service, familyId, setId);
  for (const { tab, before, after, comes } of changed) {
    const setId = after.book_id as string;
    if (tab !== 'family_books' || !comes || !onShelf(service.db, familyId, setId)) continue;
    if (found.has(setId) && before) bringAgain(service, familyId, setId, before);
    else if (found.has(setId) || !knewParts(setId, before)) bringVolumes(service, familyId, setId);
    else if (!before) bringNewVolumes(service, familyId, setId);
  }
}
