import { type PendingBook, type SyncRequest } from '@/api/wire/sync';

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
import { type Service } from '../core/service';
import { isAllowed } from '../family/rights';
import { placeBook } from './pending-books';
import {
  findPush,
  keepPush,
  LONGEST_NAME,
  nothingPushed,
  type Push,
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
  const known = pushId ? findPush(service, who, pushId) : nothingPushed();
  if (known) return known;

  const first = body.text('first_unacked', LONGEST_NAME);
  const pushed = { ...nothingPushed(), first };
  const push = { service, who, pushed, unheard, signInRev: signInRev(service, who) };
  for (const pending of body.records('pending_books', 5000)) takeBook(push, pending);
  takeRows(push, new Fields(body.raw('changes')));
  const shelved = pushed.changed.filter(({ tab, comes }) => tab === 'family_books' && comes);
  pushed.shelved = shelved.map(({ after }) => after.book_id);
  noteWhatWasAtHome(push, shelved);
  findAtHome(push, shelved);
  fillNewSets(push, shelved);
  keepPush(service, who, pushId, pushed);
  return pushed;
}

function takeBook({ service, who, pushed, unheard }: Push, pending: FieldsOf<PendingBook>): void {
  if (!pending.cut('id', 64)) return;
  const { id, isbn, bookId, ambiguous } = placeBook(service, who, pending);
  pushed.id_map.books[id] = bookId;
  const asked = unheard.questions.find(({ client_id }) => client_id === id);
  if (!ambiguous && !asked) return;
  pushed.ambiguous_books.push({ ...asked, client_id: id, book_id: bookId, isbn });
}

function takeRows(push: Push, changes: Fields): void {
  let left = MAX_ROWS;
  for (const tab of Object.keys(TABLES)) {
    const rows = changes.records(tab, MAX_ROWS);
    left -= rows.length;
    if (left < 0) throw new Refusal(413, 'sync_push_too_large');
    // No phone sends a row twice in one push. If one did, the last one would count.
    const byId = new Map(rows.map((row) => [row.cut('id', 64), row]));
    for (const [id, row] of byId) if (id) takeRow(push, tab, row);
  }
}

/**
 * Notes whether the books that the user will be asked about were at home before their scan. A book
 * that this push has put on the shelf wasn't, even if the same push had taken it off before.
 */
function noteWhatWasAtHome({ service, who, pushed }: Push, shelved: Pushed['changed']): void {
  for (const asked of pushed.ambiguous_books) {
    const isNew = shelved.some(({ after }) => after.book_id === asked.book_id);
    asked.at_home ??= !isNew && onShelf(service.db, who.familyId, asked.book_id);
  }
}

/** A scanned book may be at home already, known by its title alone. Then the two become one. */
function findAtHome({ service, who, pushed }: Push, shelved: Pushed['changed']): void {
  for (const { tab, after } of pushed.changed) {
    if (tab !== 'family_book_facts' || after.field !== 'scanned_isbn') continue;
    noteScanned(service, who.familyId, String(after.book_id), String(after.value));
  }
  for (const { after } of shelved) replaceAtHome(service, who.familyId, after.book_id as string);
  if (isAllowed(service, who, 'inventory')) return;
  for (const { tab, before, after, comes } of pushed.changed) {
    // If a reading is moved to another book, the other book counts as read only now.
    const isRead = comes || (before && before.book_id !== after.book_id);
    if (tab !== 'reading_logs' || !isRead) continue;
    findOnShelf(service, who.familyId, after.book_id as string);
  }
}

/**
 * With a set, a phone only sends the volumes that it knows. It may not know all of them, or not
 * even that a book which it has scanned offline is a set. The missing volumes are added here.
 */
function fillNewSets({ service, who: { familyId }, pushed }: Push, shelved: Pushed['changed']) {
  const placed = Object.entries(pushed.id_map.books);
  const found = new Set(placed.flatMap(([sent, id]) => (sent === id ? [] : id)));
  for (const { before, after } of shelved) {
    const setId = after.book_id as string;
    if (!onShelf(service.db, familyId, setId)) continue;
    const knewParts = () => (before ? hadParts : cameWithParts)(service, familyId, setId);
    if (found.has(setId) && before) bringAgain(service, familyId, setId, before);
    else if (found.has(setId) || !knewParts()) bringVolumes(service, familyId, setId);
    else if (!before) bringNewVolumes(service, familyId, setId);
  }
}
