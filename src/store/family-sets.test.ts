/*
 * Runs the family's own sets against the real store, on a shelf of four books that is rebuilt
 * before each test. The tests follow a set from its creation to its end: its title and cover, the
 * books that keep it alive, and the places of its books as they join, move and leave. The last one
 * checks what the shelf is told for folding.
 */
import { markAway } from './away';
import { getEffectiveBookLocation, setBookLocation } from './book-places';
import { getDb, resetLocalData } from './db';
import {
  countFamilySetStrays,
  createFamilySet,
  dissolveFamilySet,
  getFamilySetMergedInto,
  getFamilySetOfBook,
  listFamilySetAway,
  listFamilySetBooks,
  listFamilySets,
  loadFoldSets,
  pruneFamilySet,
  setFamilySetCover,
  setFamilySetLocation,
  takeOutOfFamilySet,
} from './family-sets';
import { noteSetMembers } from './set-members';
import { setShelfSetId } from './set-shelving';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';

beforeEach(async () => {
  await resetLocalData();
  await insertBooks(
    ...['Tale 10', 'Tale 2', 'Tale 1', 'Zoo'].map((id) => ({
      id,
      cover_url: `/${id}.jpg`,
      shelved: true,
    })),
  );
});

const coverOf = async () => (await listFamilySets())[0]!.cover_url;

test('a box shows the cover that the family chose, as long as it has the book', async () => {
  // The title is trimmed, then cut to 40 characters: 'Tales ' six times makes 36, and 'Tale' fills
  // the rest. The books are listed by number, which neither their order of insertion (10, 2, 1)
  // nor plain text order (1, 10, 2) would give.
  const box = await createFamilySet(` ${'Tales '.repeat(20)}`, ['Tale 10', 'Tale 2', 'Tale 1']);
  expect((await rowsOf('family_sets'))[0]).toMatchObject({
    title: 'Tales '.repeat(20).slice(0, 40),
    dirty: 1,
  });
  expect((await listFamilySetBooks(box)).map((book) => book.id)).toEqual([
    'Tale 1',
    'Tale 2',
    'Tale 10',
  ]);

  // This shelf row has no row in `books`. It sorts behind all members that have one, so it can't
  // take the cover from 'Tale 1'.
  await insert('family_books', { id: 'late', book_id: 'not downloaded yet', set_id: box });
  expect(await coverOf()).toBe('/Tale 1.jpg');
  await setFamilySetCover(box, 'Tale 2');
  expect(await coverOf()).toBe('/Tale 2.jpg');
  await markAway('Tale 2', 'lost');
  expect(await coverOf()).toBe('/Tale 1.jpg');
  expect(await listFamilySetAway(box)).toMatchObject([{ book: { id: 'Tale 2' }, away: 'lost' }]);
  // A cover of the set's own goes before that of any member.
  await (await getDb()).run(`UPDATE family_sets SET cover_url = '/box.jpg'`);
  expect(await coverOf()).toBe('/box.jpg');
});

test('a box lives as long as a book names it, even one that is away', async () => {
  const box = await createFamilySet('Box', ['Zoo', 'Tale 1']);
  expect(await getFamilySetOfBook('Zoo')).toEqual({ id: box, title: 'Box' });
  await markAway('Zoo', 'given');
  await setShelfSetId(['Tale 1'], null);
  expect(await pruneFamilySet(box)).toBe(false);
  await setShelfSetId(['Zoo'], null);
  expect(await pruneFamilySet(box)).toBe(true);
  expect(await listFamilySets()).toEqual([]);

  const merged = await createFamilySet('Merged', ['Zoo']);
  // The set is still alive here, and only an ended one is asked for its successor. So the answer
  // is null until it is dissolved.
  await (await getDb()).run(`UPDATE family_sets SET merged_into = 'set' WHERE id = ?`, [merged]);
  expect(await getFamilySetMergedInto(merged)).toBeNull();
  await dissolveFamilySet(merged);
  expect(await getFamilySetMergedInto(merged)).toBe('set');
  expect(await rowsOf('family_books', 'set_id IS NOT NULL')).toEqual([]);
});

test('books of a set stay in its place when they join another, and follow it when they are back', async () => {
  await insert('book_locations', { id: 'basket' });
  await insertBooks(
    { id: 'box', kind: 'set', shelved: true },
    { id: 'One', kind: 'volume', parent_id: 'box', shelved: true },
    { id: 'Two', kind: 'volume', parent_id: 'box', shelved: true },
  );
  // Only the box gets a place. Its volumes take theirs from it until they join another set.
  await setBookLocation('box', 'basket');
  const placeOf = async (id: string) => {
    const place = await getEffectiveBookLocation(id);
    return place && [place.location.id, place.inherited];
  };
  // 'One' joins as the set is created and 'Two' joins later, so both ways in are covered. 'Zoo'
  // never had a place and must not gain one.
  const own = await createFamilySet('Own', ['One', 'Zoo']);
  await setShelfSetId(['Two'], own);
  expect(await Promise.all(['One', 'Two', 'Zoo'].map(placeOf))).toEqual([
    ['basket', false],
    ['basket', false],
    null,
  ]);
  // Both ways out are covered, too: 'One' is taken out, and 'Two' is still a member when the set
  // ends. Afterwards their place is inherited from the box again.
  await takeOutOfFamilySet(own, ['One']);
  await dissolveFamilySet(own);
  expect(await Promise.all(['One', 'Two', 'Zoo'].map(placeOf))).toEqual([
    ['basket', true],
    ['basket', true],
    null,
  ]);
});

test.each([
  [false, 'new', ['new', 'new', 'b', 'new', 'new', 'lib'], 1],
  [true, 'new', ['new', 'new', 'new', 'new', 'new', 'lib'], 1],
  [false, 'b', ['b', 'b', 'b', 'b', 'b', 'lib'], 0],
])('books that stand apart move only when all do (%s, to %s)', async (all, to, after, strays) => {
  await insert(
    'book_locations',
    { id: 'a' },
    { id: 'b' },
    { id: 'new' },
    { id: 'gone', deleted: 1 },
    { id: 'lib', kind: 'lender' },
  );
  await insert('family_sets', { id: 'box', title: 'Box' });
  // 'a' is the main place, with two books against one in 'b'. The deleted place counts as none,
  // and the book from the lender is left out altogether. So a move to 'new' leaves one stray in
  // 'b', and a move to 'b' leaves none.
  const places = ['a', 'a', 'b', null, 'gone', 'lib'];
  for (const [at, location_id] of places.entries()) {
    await insert('family_books', { id: `m${at}`, book_id: `m${at}`, set_id: 'box', location_id });
  }
  expect(await countFamilySetStrays('box', to)).toBe(strays);
  await setFamilySetLocation('box', to, all);
  expect((await rowsOf('family_books', `set_id = 'box'`)).map((row) => row.location_id)).toEqual(
    after,
  );
});

test('the shelf learns at once which sets it can fold books into', async () => {
  const box = await createFamilySet('Box', ['Zoo']);
  await insertBooks(
    { id: 'set', kind: 'set' },
    { id: 'whole', kind: 'set' },
    { id: 'v', kind: 'volume', parent_id: 'split' },
    { id: 'filed', kind: 'set' },
  );
  await noteSetMembers('set', [
    { id: 'Tale 1', member: true },
    { id: 'Zoo', member: true },
    { id: 'v', member: true },
  ]);
  // 'Tale 2' alone makes 'filed' a split set, while 'whole' has nothing that would make it one. Of
  // the members of 'set', 'Tale 1' and 'Zoo' are on the shelf, which makes two owned. 'Zoo' is in
  // the family's box, so one is loose.
  await setShelfSetId(['Tale 2'], 'filed');
  expect(await loadFoldSets()).toEqual({
    familySets: new Set([box]),
    catalogSets: new Set(['set', 'whole', 'filed']),
    splitSets: new Set(['split', 'set', 'filed']),
    memberOwned: new Map([['set', 2]]),
    memberLoose: new Map([['set', 1]]),
  });
});
