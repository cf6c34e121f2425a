/*
 * Checks how books leave the shelf and come back, by calling the store's functions on a local
 * database and reading the tables afterwards. Each test starts with the same small shelf, on which
 * a borrowed set, its volumes and two other books stand in different places. Several tests change
 * rows directly in between, to reach states or times that the functions alone wouldn't give.
 */
import {
  getAwayState,
  listAwayBooks,
  markAway,
  markAwayMany,
  markAwayUndoable,
  restoreFromAway,
  shelfPresence,
  undoAway,
} from './away';
import { rejoinPlaces } from './book-places';
import { listBookRefs } from './books';
import { getDb, resetLocalData } from './db';
import { ensureLender, listBorrowedFrom, listLenders } from './lenders';
import { shelfStateFor } from './shelf';
import { listShelfBooks } from './shelf-books';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';

beforeEach(async () => {
  await resetLocalData();
  await insert(
    'book_locations',
    { id: 'lib', name: 'Library', kind: 'lender' },
    { id: 'bus', name: 'Book bus', kind: 'lender' },
    { id: 'hall', name: 'Hall' },
  );
  await insertBooks(
    { id: 'set', kind: 'set' },
    { id: 'v1', kind: 'volume', parent_id: 'set' },
    { id: 'v2', kind: 'volume', parent_id: 'set' },
    { id: 'alone', kind: 'volume', parent_id: 'set' },
    { id: 'guest' },
    { id: 'bear' },
  );
  const row = (book_id: string, more = {}) => ({ id: `s-${book_id}`, book_id, ...more });
  // A volume without a place of its own, like v2, stands with its set and so counts as borrowed
  // from the library. V1 has its own place in the hall. Guest belongs to the set only through
  // `set_id`, while alone has the set as its parent but another `set_id`, and stays when the set
  // leaves.
  await insert(
    'family_books',
    row('set', { location_id: 'lib' }),
    row('v1', { location_id: 'hall' }),
    row('v2'),
    row('alone', { set_id: '00000000-0000-0000-0000-000000000000' }),
    row('guest', { set_id: 'set' }),
    row('bear', { location_id: 'hall' }),
  );
});

const onShelf = async () =>
  (await rowsOf('family_books', 'deleted = 0')).map((row) => row.book_id).join(' ');

/**
 * Includes rows marked as deleted, so the places of books that have left can be checked too.
 */
const places = async () =>
  Object.fromEntries((await rowsOf('family_books')).map((row) => [row.book_id, row.location_id]));

test('a set leaves with what the family keeps in it, and comes back where it stood', async () => {
  const before = await places();
  const undo = await markAwayUndoable('set', 'returned', 'bus');
  expect(await onShelf()).toBe('alone bear');
  // The lender passed in counts only where none is known: v1 stood in the hall and gets the bus,
  // while v2 and guest take the library from their set.
  expect(await places()).toMatchObject({
    set: 'lib',
    v1: 'bus',
    v2: 'lib',
    guest: 'lib',
    bear: 'hall',
  });
  expect(await shelfPresence('set')).toBe(false);
  expect(await getAwayState('set')).toMatchObject({
    reason: 'returned',
    lender: { name: 'Library' },
  });

  // Undoing brings back the exact places, so v1 is in the hall again. Restoring, as in the next
  // test, leaves it without a place.
  await undoAway(undo);
  expect(await places()).toEqual(before);
  expect(await onShelf()).toBe('set v1 v2 alone guest bear');
});

test('a borrowed set that was returned and borrowed again holds together', async () => {
  await markAway('set', 'returned', 'lib');
  await restoreFromAway('set');
  expect(await places()).toMatchObject({ set: 'lib', v1: null, v2: null, guest: null });
});

test('a volume of a borrowed set goes back to its lender, and stands with the set again', async () => {
  const listed = async () =>
    (await listShelfBooks()).filter((book) => book.borrowed).map((book) => book.id);
  // V1 isn't listed although its set is borrowed, because its own place is no lender.
  expect((await listed()).sort()).toEqual(['guest', 'set', 'v2']);
  expect((await shelfStateFor(['v2'])).get('v2')).toEqual({ onShelf: true, lender: 'Library' });
  await markAwayMany(['v2'], 'returned');
  expect(await getAwayState('v2')).toMatchObject({ lender: { id: 'lib' } });
  // While v2 is away, its place records who it went back to. Rejoining must not clear that; only
  // restoring does.
  await rejoinPlaces(['v2'], await getDb());
  expect(await places()).toMatchObject({ v2: 'lib' });
  await restoreFromAway('v2');
  expect(await places()).toMatchObject({ v2: null });
});

test('putting a set back leaves out what was removed, and what was given away before', async () => {
  // V2 is removed without a reason, so it has no away state and doesn't return with the set.
  await (await getDb()).run(`UPDATE family_books SET deleted = 1 WHERE book_id = 'v2'`);
  await markAway('guest', 'given');
  await markAwayMany(['set', 'bear'], 'lost');
  await restoreFromAway('set');
  // Guest had left earlier for a reason of its own. Bear left in the same call as the set, but
  // isn't part of it.
  expect(await onShelf()).toBe('set v1 alone');
  expect(await getAwayState('guest')).toMatchObject({ reason: 'given' });
  expect(await getAwayState('bear')).toMatchObject({ reason: 'lost', lender: null });
  expect(await getAwayState('v2')).toBeNull();

  await markAway('v1', 'lost');
  // Both departures could fall into the same second, so v1's is moved to an earlier day. It then
  // counts as lost before the set, and stays away.
  const earlier = `UPDATE family_books SET away_at = '2024-01-01 10:00:00' WHERE book_id = 'v1'`;
  await (await getDb()).run(earlier);
  await markAway('set', 'lost');
  await restoreFromAway('set');
  expect(await onShelf()).toBe('set alone');
});

test('lenders know what is at home and what went back', async () => {
  // A row with an unknown reason and no book must not disturb the lists.
  await insert('family_books', { id: 'odd', book_id: 'ghost', deleted: 1, away_reason: 'eaten' });
  const db = await getDb();
  await db.run(`UPDATE family_books SET location_id = 'lib' WHERE book_id IN ('v1', 'bear')`);
  // V1 is at the library too, but the set stands for it in this list. The `at_home` count below
  // works differently: it is 3 when only the set is left here.
  expect((await listBorrowedFrom('lib')).map((book) => book.id)).toEqual(['bear', 'set']);
  await markAway('bear', 'returned');
  expect(await listLenders()).toEqual([
    { id: 'bus', name: 'Book bus', at_home: 0, returned: 0 },
    { id: 'lib', name: 'Library', at_home: 3, returned: 1 },
  ]);
  expect(await ensureLender('  Library ')).toEqual({ id: 'lib', name: 'Library' });
  // Spaces around a name are ignored, but case isn't: this makes a second lender.
  expect(await ensureLender('library')).toMatchObject({ name: 'library' });
});

test('the away list knows books that were only read elsewhere', async () => {
  await insertBooks({ id: 'met' }, { id: 'met-set', kind: 'set' });
  const log = (id: string, book_id: string, read_at: string) => ({ id, book_id, read_at });
  // Met was read twice and appears once, with its latest reading. Met-set is left out as a set,
  // and bear is listed by its own reason instead of as read elsewhere.
  await insert(
    'reading_logs',
    log('1', 'met', '2024-05-01 10:00:00'),
    log('2', 'met', '2024-05-03 10:00:00'),
    log('3', 'met-set', '2024-05-03 10:00:00'),
    log('4', 'bear', '2024-05-03 10:00:00'),
  );
  await insert('family_books', { id: 'odd', book_id: 'v3', deleted: 1, away_reason: 'eaten' });
  await markAway('bear', 'given');
  await markAway('v2', 'lost');
  const db = await getDb();
  // Fixed times make the order predictable, with the latest first.
  await db.run(`UPDATE family_books SET away_at = '2024-05-03 10:00:00' WHERE book_id = 'bear'`);
  await db.run(`UPDATE family_books SET away_at = '2024-05-02 10:00:00' WHERE book_id = 'v2'`);
  expect((await listAwayBooks()).map((book) => [book.id, book.away_reason, book.away_at])).toEqual([
    ['bear', 'given', '2024-05-03 10:00:00'],
    ['met', 'elsewhere', '2024-05-03 10:00:00'],
    ['v2', 'lost', '2024-05-02 10:00:00'],
  ]);
});

test('a set that has left keeps the family’s own cover, which its badge shows', async () => {
  const db = await getDb();
  // The family's cover is in the shelf row, which is marked as deleted once the set has left. The
  // lookup must still use that row.
  await db.run(`UPDATE family_books SET cover_url = 'ours' WHERE book_id = 'set'`);
  await markAway('set', 'returned');
  expect((await listBookRefs(['set'])).get('set')?.cover_url).toBe('ours');
});
