/*
 * Checks against the local database how sets, their volumes, members and places behave when books
 * come, go or are filed elsewhere. Before each test the data is reset and the same six books are
 * entered, of which none is on the shelf yet. A test then adds shelf rows, calls the store's
 * functions and compares what they return with the rows left behind. Within a test the steps build
 * on each other, so an added or moved call changes what later expectations see.
 */
import { SET_NONE } from '@/lib/shelf-fold';

import { markAway } from './away';
import { getFollowedSetId, getParentLocationId, setBookLocation } from './book-places';
import { localDataRev, resetLocalData } from './db';
import { makeOwn } from './lenders';
import { noteSetMembers } from './set-members';
import { countSetStrays, getSetLocationGroups, setSetLocation } from './set-places';
import {
  assignToCatalogSet,
  bringHome,
  setIsMine,
  setShelfSetId,
  shelveSetVolumes,
} from './set-shelving';
import {
  countCatalogVolumes,
  countVolumesByParent,
  getSetOfVolume,
  listAllVolumes,
  listMissingVolumes,
  listPartialSets,
  listSetShelfState,
  listSetVolumeIds,
  listVolumes,
} from './sets';
import { ensureAllOnShelf } from './shelf';
import { takeOffWhatCame } from './shelf-undo';
import { setClock } from '../../tests/support/clock';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';

const volume = (id: string, volume_no: number | null, parent_id = 'set') => ({
  id,
  kind: 'volume',
  volume_no,
  parent_id,
});

afterEach(() => jest.useRealTimers());
beforeEach(async () => {
  await resetLocalData();
  await insertBooks(
    { id: 'set', kind: 'set' },
    { id: 'other', kind: 'set' },
    volume('two', 2),
    volume('one', 1),
    volume('guest', 7, 'other'),
    { id: 'extra' },
  );
  // `two` is both a volume of the set and a member, and comes twice: the later number, 2, must
  // replace 9, or it would be sorted after `guest`. `one` lacks the `member` mark, so no member
  // row is written for it.
  await noteSetMembers('set', [
    { id: 'guest', member: true, set_no: 3 },
    { id: 'extra', member: true },
    { id: 'two', member: true, set_no: 9 },
    { id: 'two', member: true, set_no: 2 },
    { id: 'one' },
  ]);
});

/**
 * Maps each book on the shelf to the set it is filed under. Null means only that the family hasn't
 * filed it, so a set's own volumes have null, too.
 */
const shelved = async () =>
  Object.fromEntries(
    (await rowsOf('family_books', 'deleted = 0')).map((row) => [row.book_id, row.set_id]),
  );

test('a set lists its books by their numbers in it, with what became of them', async () => {
  await insert(
    'family_books',
    { id: '1', book_id: 'one', deleted: 1, away_reason: 'given' },
    { id: '2', book_id: 'two', cover_url: '/ours.jpg' },
    { id: '3', book_id: 'guest', deleted: 1 },
  );
  const parts = await listSetShelfState('set');
  // `extra` has no number, and SQLite sorts NULL first. `guest` is number 7 in its own set, but
  // shows its member number 3 here. Its deleted row has no reason, which makes it `removed` rather
  // than `away`.
  expect(parts.map(({ book, state, away }) => [book.id, book.volume_no, state, away])).toEqual([
    ['extra', null, 'none', null],
    ['one', 1, 'away', 'given'],
    ['two', 2, 'live', null],
    ['guest', 3, 'removed', null],
  ]);
  expect((await listAllVolumes('set')).map((book) => book.id)).toEqual([
    'extra',
    'one',
    'two',
    'guest',
  ]);
  expect((await listVolumes('set')).map((book) => book.cover_url)).toEqual(['/ours.jpg']);
  expect((await listMissingVolumes('set')).map(({ book }) => book.id)).toEqual([
    'extra',
    'one',
    'guest',
  ]);

  // `other` isn't listed, because the shelf row of its only volume is deleted.
  expect((await listPartialSets()).map((book) => book.id)).toEqual(['set']);
  // Two volumes and two members make 4: `two` is a member as well, but counts once, since members
  // whose parent is this set are skipped.
  expect(await countCatalogVolumes()).toEqual(
    new Map([
      ['set', 4],
      ['other', 1],
    ]),
  );
  expect(await countVolumesByParent()).toEqual(new Map([['set', 1]]));
  // `two` is on the shelf and hides `one`. Nothing of `other` is, so all its volumes are given. An
  // id without volumes gets no entry.
  expect(await listSetVolumeIds(['set', 'other', 'none'])).toEqual(
    new Map([
      ['set', ['two']],
      ['other', ['guest']],
    ]),
  );
  expect(await getSetOfVolume('one')).toEqual({ id: 'set', title: 'set', count: 2 });
  expect(await getSetOfVolume('extra')).toBeNull();

  // The same members again must cause no write, as each write makes the screens load again.
  const rev = localDataRev();
  await noteSetMembers('set', [
    { id: 'guest', member: true, set_no: 3 },
    { id: 'extra', member: true },
    { id: 'two', member: true, set_no: 2 },
  ]);
  expect(localDataRev()).toBe(rev);
  // An empty list still goes through while members are stored, and deletes them all.
  await noteSetMembers('set', []);
  expect(await rowsOf('set_members')).toEqual([]);
});

test('what the family keeps under a set is listed there, though the catalogue counts it elsewhere', async () => {
  await insertBooks(volume('stray', 4, 'other'));
  await insert('family_books', { id: '1', book_id: 'stray', set_id: 'set' });
  expect((await listVolumes('set')).map((book) => book.id)).toEqual(['stray']);
  // `stray` is neither a volume nor a member of this set, so only the four catalogue parts count
  // as missing.
  expect(await listMissingVolumes('set')).toHaveLength(4);
  expect(await listAllVolumes('set')).toHaveLength(4);
});

test('a set shelved whole gathers its books', async () => {
  await insert(
    'family_books',
    { id: '1', book_id: 'one', set_id: SET_NONE },
    { id: '2', book_id: 'extra' },
    { id: '3', book_id: 'set' },
  );
  // Shelving `two` also clears the `SET_NONE` of `one`, so both leave with the set in the next
  // step. `extra` was never filed under it and stays.
  await shelveSetVolumes('set', ['two'], false);
  await markAway('set', 'returned');
  expect(await shelved()).toEqual({ extra: null });
  // With `whole`, what left together returns, and `extra` is claimed as a loose member. `guest`
  // has another parent, so it is filed explicitly.
  await shelveSetVolumes('set', ['guest'], true);
  expect(await shelved()).toEqual({ set: null, one: null, two: null, guest: 'set', extra: 'set' });
});

test('a box that isn’t the family’s leaves with what came in it, and with nothing else', async () => {
  setClock('2024-05-01 10:00');
  await insert('book_locations', { id: 'hall', kind: 'home', name: 'Hall' });
  await insertBooks(volume('three', 3));
  await ensureAllOnShelf(['one', 'extra', 'guest']);
  for (const id of ['one', 'extra']) await setBookLocation(id, 'hall');
  await markAway('guest', 'given');
  const before = await rowsOf('family_books');
  setClock('2024-05-02 10:00');
  await ensureAllOnShelf(['two']);
  setClock('2024-05-02 10:01');
  // Some of the set's books are at home, so only parts without any shelf row are added: `three`
  // comes, while `guest`, given away earlier, doesn't.
  await bringHome('set');
  await setSetLocation('set', 'hall', false);
  expect(await shelved()).toMatchObject({
    one: null,
    extra: 'set',
    set: null,
    two: null,
    three: null,
  });
  await takeOffWhatCame('set', ['two', 'set']);
  expect(await shelved()).toEqual({ one: null, extra: null });
  // Whole rows are compared, so `one` and `extra` must also have their own place in the hall
  // again, which moving the set had cleared.
  expect(await rowsOf('family_books')).toEqual(expect.arrayContaining(before));
});

test('one volume alone does not bring back the set, but ends its being away', async () => {
  await insert('family_books', { id: '1', book_id: 'set' });
  await markAway('set', 'given');
  // Without volumes and without `whole`, the call returns at once, and the set stays given away.
  await shelveSetVolumes('set', [], false);
  expect(await rowsOf('family_books')).toMatchObject([{ deleted: 1, away_reason: 'given' }]);
  await shelveSetVolumes('set', ['one'], false);
  expect(await rowsOf('family_books')).toMatchObject([
    { deleted: 1, away_reason: null },
    { book_id: 'one', set_id: null },
  ]);
  // `one` itself doesn't count as something else of the set. Asked for `two`, it does, but only if
  // loose volumes are included, as it isn't filed.
  expect(await setIsMine('set', 'one', true)).toBe(false);
  expect(await setIsMine('set', 'two', true)).toBe(true);
  expect(await setIsMine('set', 'two', false)).toBe(false);
  expect(await getFollowedSetId('one')).toBeNull();
});

test('a box of the family ends when its last book is filed elsewhere', async () => {
  await insert('family_sets', { id: 'box' }, { id: 'kept' });
  await insert(
    'family_books',
    { id: '1', book_id: 'one', set_id: 'box' },
    { id: '2', book_id: 'extra', set_id: 'kept' },
    { id: '3', book_id: 'guest', set_id: 'kept', deleted: 1, away_reason: 'lost' },
  );
  await assignToCatalogSet('set', ['one', 'extra']);
  expect(await shelved()).toEqual({ one: null, extra: 'set' });
  // `kept` survives because the row of the lost `guest` still points to it; nothing is left in
  // `box`.
  expect(await rowsOf('family_sets', 'deleted = 0')).toMatchObject([{ id: 'kept' }]);
});

// The last value is the place that `one` itself has after filing. It stood in the hall through its
// set, so it keeps the hall unless the new box has a place that it can follow.
test.each([
  ['alone', SET_NONE, 'hall'],
  ['in a box without a place', 'other', 'hall'],
  ['in a box whose place is gone', 'left', 'hall'],
  ['in a box with a place', 'placed', null],
])('a volume that is filed %s stands with its set again once it is back', async (_, setId, at) => {
  for (const id of ['placed', 'left']) await insertBooks({ id, kind: 'set', shelved: true });
  await insert('book_locations', { id: 'hall' }, { id: 'attic' }, { id: 'gone', deleted: 1 });
  await insert(
    'family_books',
    { id: '1', book_id: 'set', location_id: 'hall' },
    { id: '2', book_id: 'one' },
  );
  await setBookLocation('placed', 'attic');
  await setBookLocation('left', 'gone');
  const ownPlace = async () => (await rowsOf('family_books', `book_id = 'one'`))[0]!.location_id;
  await setShelfSetId(['one'], setId);
  expect(await ownPlace()).toBe(at);
  await setShelfSetId(['one'], null);
  expect(await ownPlace()).toBeNull();
  await setShelfSetId(['one'], SET_NONE);
  await shelveSetVolumes('set', ['two'], true);
  expect(await ownPlace()).toBeNull();
});

test('a set moves with its books, except what is borrowed', async () => {
  await insert(
    'book_locations',
    { id: 'hall' },
    { id: 'attic' },
    { id: 'gone', deleted: 1 },
    { id: 'lib', kind: 'lender' },
  );
  await insertBooks(volume('three', 3), volume('four', 4), volume('five', 5));
  const places = { set: null, one: 'hall', two: 'attic', three: 'lib', four: 'gone', five: null };
  for (const [book_id, location_id] of Object.entries(places)) {
    await insert('family_books', { id: `s-${book_id}`, book_id, location_id });
  }
  // Only `two` counts: `one` is in the hall already, `three` is with a lender, the place of `four`
  // is deleted, and `five` has none.
  expect(await countSetStrays('set', 'hall')).toBe(1);
  const placesNow = async () => (await rowsOf('family_books')).map((row) => row.location_id);

  await setSetLocation('set', 'hall', false);
  expect(await placesNow()).toEqual(['hall', null, 'attic', 'lib', null, null]);
  // `one`, `four` and `five` follow the set to the hall. The set's own row isn't counted.
  expect(await getSetLocationGroups('set')).toMatchObject([
    { location: { id: 'hall' }, count: 3 },
    { count: 1 },
    { count: 1 },
  ]);
  // With `all`, `two` gives up the attic as well, but `three` stays with its lender.
  await setSetLocation('set', 'hall', true);
  expect(await placesNow()).toEqual(['hall', null, null, 'lib', null, null]);
  await setBookLocation('one', 'hall');
  expect(await countSetStrays('set', 'attic')).toBe(0);
  // Books are updated before the set's row, while its old place can still be read there. That is
  // how books in the hall are known to have stood with the set.
  await setSetLocation('set', 'attic', false);
  expect(await placesNow()).toEqual(['attic', null, null, 'lib', null, null]);
  await setBookLocation('set', 'gone');
  expect(await getParentLocationId('one')).toBeNull();
  await setBookLocation('set', null);
  expect(await getSetLocationGroups('set')).toMatchObject([
    { location: null, count: 4 },
    { location: { id: 'lib' } },
  ]);
  expect(await getSetLocationGroups('other')).toBeNull();
});

test('a borrowed set that is kept leaves all other books where they are', async () => {
  const places = { set: 'lib', one: 'lib', two: 'hall', guest: 'lib' };
  for (const [book_id, location_id] of Object.entries(places)) {
    await insert('family_books', { id: book_id, book_id, location_id });
  }
  // `guest` is with the same lender, but it is a volume of another set and not filed here, so it
  // stays borrowed.
  await makeOwn('set', 'lib');
  expect(await rowsOf('family_books')).toMatchObject([
    { book_id: 'set', location_id: null, dirty: 1 },
    { book_id: 'one', location_id: null, dirty: 1 },
    { book_id: 'two', location_id: 'hall' },
    { book_id: 'guest', location_id: 'lib' },
  ]);
});
