/*
 * Checks that a change made on outdated data fails as a whole when the other parent has just
 * deleted what it needs. Before each test, a small family is stored and the pages of a book and a
 * list are loaded. The test then marks one table's rows as deleted, runs a change that still holds
 * the old pages or ids, and expects `Gone` and no row left to sync. A new kind of change is
 * covered by one more entry in `changes`.
 */
import { saveReaction } from '@/book/feelings/reaction-actions';
import { approveWish, remindOfWish } from '@/book/home/wish-actions';
import { type BookPage } from '@/book/page/book-page';
import { movedTo } from '@/book/place/place-actions';
import { completeLog } from '@/book/readings/log-actions';
import { changeLender } from '@/book/shelve/away-actions';
import { type LogDraft } from '@/log/entry/log-draft';
import { mergeBookcases, renamePlace } from '@/places/home/change-places';
import { setOnList, setWholeSetOnList } from '@/plan/list-parts/list-marks';
import { setFollowers } from '@/plan/lists/page/follow-actions';
import { describeList, renameList } from '@/plan/lists/page/list-actions';
import { type ListPage, loadListPage } from '@/plan/lists/page/list-page';
import { saveTidied } from '@/plan/lists/tidy/save-tidied';
import { addToSet, rename } from '@/sets/change-set';
import { moveSet } from '@/sets/move-set';
import { shelveFromAsk } from '@/shelf/asks/shelve';
import { upsertChild } from '@/store/children';
import { getDb, resetLocalData } from '@/store/db';
import { setFamilySetCover } from '@/store/family-sets';
import { Gone } from '@/store/gone';
import { addShelfPhoto, type Bookcase, createSpot, updateSpotRegion } from '@/store/locations';
import { updateReadingLog } from '@/store/reading-logs';
import { SYNCED_TABLES } from '@/store/schema';
import { type ShelfBook } from '@/store/shelf-books';
import { updateFamilyVocab } from '@/store/vocabulary';

import { openBook } from '../../tests/support/book-page';
import { insert, insertBooks, rowsOf } from '../../tests/support/rows';

// Changes that ask for confirmation get a yes, so they go on to the saving that is tested.
jest.mock('@/platform/dialog', () => ({ ask: async () => 'yes' }));

/**
 * Serves both as the stored row and as the argument of the changes, so the ids always match.
 */
const owls = { id: 'owls', title: 'Owls' };
const library = { id: 'library', name: 'Library' };
/**
 * The cast stands for a full book: only these three fields are filled in.
 */
const moon = { id: 'moon', title: 'Moon', set_id: null } as ShelfBook;
const region = { x: 0, y: 0, w: 0.5, h: 0.5 };
const smile = { reaction: 'loved' as const, rating: null, reason_tags: [], reason_text: null };
/**
 * Renaming takes a place as the home page lists it. The empty name and label differ from the new
 * names in the table, so a rename has something to change.
 */
const place = (kind: 'home' | 'lender' | 'spot', id: string) => ({
  kind,
  id,
  name: '',
  label: '',
  count: 0,
});

const bookcase = (id: string) => ({ id, name: id, photos: [] as object[] }) as Bookcase;
/**
 * Given to `saveReaction` as its last argument. If it is called, it throws a plain `Error`, which
 * isn't a `Gone`, so the test fails.
 */
const fail = () => {
  throw new Error('closed as if it was saved');
};

/**
 * Both are assigned in `beforeEach`. The entries of `changes` are functions for that reason: they
 * read the pages when the test runs, while at the time the table is built both are still
 * undefined.
 */
let page: BookPage;
let listPage: ListPage;

/** What one parent does, and what the other one has deleted just before. */
const changes: [what: string, deleted: string, () => Promise<unknown>][] = [
  ['corrects a reading', 'reading_logs', () => updateReadingLog('log', { page_no: 7 })],
  ['leaves a reading as it is', 'reading_logs', () => updateReadingLog('log', {})],
  ['adds to a reading', 'reading_logs', () => completeLog(page, 'log', { minutes: 9 } as LogDraft)],
  [
    'tells how a child liked it',
    'reading_logs',
    () => saveReaction(page, { logId: 'log', initial: null }, smile, fail),
  ],
  ['renames a child', 'children', () => upsertChild({ id: 'mia', name: 'Mia' })],
  ['explains a word', 'family_vocab', () => updateFamilyVocab('word', { meaning_zh: '月' })],

  ['renames a place', 'book_locations', () => renamePlace(place('home', 'room'), 'Attic')],
  ['renames a spot', 'book_locations', () => renamePlace(place('spot', 'top'), 'Top')],
  ['renames a lender', 'book_locations', () => renamePlace(place('lender', 'library'), 'Bus')],
  ['moves a spot', 'book_locations', () => updateSpotRegion('top', region)],
  ['marks a spot', 'book_locations', () => createSpot('room', region)],
  ['photographs more of a shelf', 'book_locations', () => addShelfPhoto('room', 'x')],
  [
    'makes one shelf of two',
    'book_locations',
    () => mergeBookcases(bookcase('hall'), bookcase('room')),
  ],
  ['puts a book at a place', 'book_locations', () => movedTo(page, 'room')],
  ['puts a set at a place', 'book_locations', () => moveSet(owls, 'room')],
  ['tells who has lent a book', 'book_locations', () => changeLender(page, library)],
  ['brings a borrowed book', 'book_locations', () => shelveFromAsk('star', library)],
  ['puts a book at a place', 'family_books', () => movedTo(page, 'room')],

  ['renames a list', 'book_lists', () => renameList(listPage.list, 'Winter')],
  ['describes a list', 'book_lists', () => describeList(listPage.list, 'Cold')],
  ['fills a list', 'book_lists', () => setOnList('list', ['moon'], true)],
  ['puts a set on a list', 'book_lists', () => setWholeSetOnList('list', 'box', true)],
  [
    'tidies a list',
    'book_lists',
    () => saveTidied('list', { ...listPage, order: ['star'], notes: new Map([['star', 'New']]) }),
  ],
  ['lets a child follow a list', 'book_lists', () => setFollowers(listPage, ['mia'])],

  ['renames a set', 'family_sets', () => rename('owls', 'Owls', 'Birds')],
  ['chooses the cover of a set', 'family_sets', () => setFamilySetCover('owls', 'owl')],
  ['puts a book into a set', 'family_sets', () => addToSet(owls, [moon])],
  ['puts a set at a place', 'family_sets', () => moveSet(owls, 'room')],

  ['grants a wish', 'wishlist', () => approveWish(page)],
  ['reminds of a wish', 'wishlist', () => remindOfWish(page)],
];

beforeEach(async () => {
  // Each test marks a whole table as deleted, so the next one has to start from fresh data.
  await resetLocalData();
  // The moon is the book whose page is open, the star stands on the list and gets shelved by one
  // change, and the box is the set that another puts on the list.
  await insertBooks(
    { id: 'moon', shelved: true },
    { id: 'owl', shelved: true },
    { id: 'star' },
    { id: 'box', kind: 'set' },
  );
  await insert('children', { id: 'mia', name: 'Mia' });
  await insert('reading_logs', { id: 'log', book_id: 'moon', read_at: '2024-05-01 20:00:00' });
  await insert('family_vocab', { id: 'word', book_id: 'moon', word: 'moon' });
  // Rooms, spots and lenders share this table, so a single deletion covers the changes to all
  // three. The spot `top` lies in `room`.
  await insert(
    'book_locations',
    { id: 'hall', name: 'Hall' },
    { id: 'room', name: 'Room' },
    { id: 'top', role: 'spot', parent_id: 'room' },
    { ...library, kind: 'lender' },
  );
  await insert('book_lists', { id: 'list', title: 'Summer' });
  await insert('book_list_items', { id: 'item', list_id: 'list', book_id: 'star' });
  await insert('family_sets', owls);
  await insert('wishlist', { id: 'wish', book_id: 'moon', review_status: 'pending' });
  // The pages load after the rows exist and before the test deletes them. This order is what makes
  // them outdated, like a screen that was open all the time.
  page = await openBook('moon');
  listPage = (await loadListPage('list', null))!;
});

// The first two items of an entry fill the name, as in "whoever renames a child hears that nothing
// was saved where somebody has deleted one of the children". Some changes come twice with
// different tables, because they depend on both: moving a set needs the place and the set.
test.each(changes)(
  'whoever %s hears that nothing was saved where somebody has deleted one of the %s',
  async (_, deleted, change) => {
    // Without a WHERE clause, this hits all rows of the table, so an entry needn't say which row
    // its change depends on.
    await (await getDb()).run(`UPDATE ${deleted} SET deleted = 1`);
    await expect(change()).rejects.toBeInstanceOf(Gone);
    // Looks through all synced tables, not just the deleted one, because a change may write
    // elsewhere before it finds the row gone. That write must not remain either. The rows from
    // `beforeEach` have to be clean for this to hold.
    for (const table of SYNCED_TABLES) expect(await rowsOf(table, 'dirty <> 0')).toEqual([]);
  },
);
