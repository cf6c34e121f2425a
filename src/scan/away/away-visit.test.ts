/*
 * Tests the away visit on real rows in the local database, from scanned code to shelf, banner and
 * final notice. Each test opens a visit through openPage and then scans, undoes or finishes as the
 * page would. The rows are made anew before each test, and the cleanup of the visit opened last
 * runs after it.
 */
import { renderHook } from '@testing-library/react-native';
import { AppState } from 'react-native';

import { resetLocalData } from '@/store/db';
import { isOnShelf } from '@/store/shelf';
import { currentStrings } from '@/strings';

import { setClock } from '../../../tests/support/clock';
import { insert, insertBooks } from '../../../tests/support/rows';
import { told } from '../../../tests/support/told';
import { NO_VIEWS } from '../camera/camera-page';
import { useCodeReader } from '../camera/use-code-reader';
import {
  type AwayVisit,
  type FoundBook,
  finishAway,
  leftBehind,
  openAwayVisit,
  openViews,
  takeAway,
  takeBack,
  takeByIsbn,
} from './away-visit';

const t = currentStrings().awayBatch;

/**
 * Starts as a function that does nothing, so afterEach also works when a test fails before it
 * opens a visit.
 */
let close = () => {};
const openPage = async (reason: string): Promise<AwayVisit> => {
  const visit = openAwayVisit(reason);
  close = openViews(visit, NO_VIEWS);
  // The visit first puts its lenders with empty lists and fills them afterwards, so two lanes with
  // books in both mean that loading is over. This relies on both lenders still having a book at
  // home; once one has none, the loop would not end.
  while (visit.get().lanes.some(({ rest }) => rest.length === 0) || visit.get().lanes.length < 2)
    await new Promise((resolve) => setTimeout(resolve, 1));
  return visit;
};
afterEach(() => close());

beforeEach(async () => {
  await resetLocalData();
  // The set and its volume test books that leave together. `unshelved` is a known book without a
  // place on the shelf.
  await insertBooks(
    { id: 'set', kind: 'set', isbn: '100' },
    { id: 'v1', kind: 'volume', parent_id: 'set' },
    { id: 'bear', isbn: '200' },
    { id: 'fox', isbn: '300' },
    { id: 'owl', isbn: '400' },
    { id: 'hen', isbn: '500' },
    { id: 'cock' },
    { id: 'unshelved', isbn: '600' },
  );
  // Gives `cock` the number that `hen` has too, so that scanning 500 finds two books.
  const printed = { id: 'f', book_id: 'cock', field: 'printed_isbn', value: '500' };
  await insert('family_book_facts', printed);
  const [library, friend] = ['library', 'friend'].map((id) => ({ id, name: id, kind: 'lender' }));
  await insert('book_locations', library!, friend!);
  // The library has lent three of the books and the friend one. The others have no entry here and
  // get no location, which makes them the family's own.
  const borrowed = { set: 'library', v1: 'library', bear: 'library', fox: 'friend' };
  for (const id of ['set', 'v1', 'bear', 'fox', 'owl', 'hen', 'cock']) {
    const location_id = (borrowed as Record<string, string>)[id];
    await insert('family_books', { id: `s-${id}`, book_id: id, location_id });
  }
});

test('what goes back to a lender is counted there, and can come back', async () => {
  const visit = await openPage('returned');
  const scan = (isbn: string) => takeByIsbn(visit, isbn, () => {});
  // The ids of the books left, one list per lender, without lenders that have had nothing back.
  const rest = () => leftBehind(visit.get()).map(({ rest: books }) => books.map(({ id }) => id));
  await scan('100');
  expect([visit.get().banner?.text, await isOnShelf('v1')]).toEqual([t.setDone, false]);
  // The volume left together with its set. The friend's fox is missing here, since nothing has
  // gone back to the friend yet.
  expect(rest()).toEqual([['bear']]);
  await scan('200');
  expect(rest()).toEqual([]);
  // Marks are newest first, so index 1 is the set and index 0 the bear. The bear's mark stays,
  // which is why the library is listed again, now with the set.
  await takeBack(visit, visit.get().marks[1]!);
  expect([await isOnShelf('v1'), rest()]).toEqual([true, [['set']]]);

  // One mark is left, the bear, so the notice names the library. After the fox there are two marks
  // with different lenders, and the second notice names none.
  finishAway(visit);
  await scan('300');
  finishAway(visit);
  expect(await told()).toEqual([
    [t.doneToast(1), t.doneReturned('library'), '/(tabs)?filter=away'],
    [t.doneToast(2), t.doneReturned(null), '/(tabs)?filter=away'],
  ]);
});

test('a book that was taken back stays on the shelf for as long as it lies there', async () => {
  // A full EAN-13 number, as it passes through the code reader here: 9 + 3 × 7 + 8 = 38, so the
  // check digit is 2.
  const isbn = '9780000000002';
  await insertBooks({ id: 'duck', isbn, shelved: true });
  const visit = await openPage('given');
  // Must be in place before the hook is rendered, to catch the listener that the hook adds.
  const listen = jest.spyOn(AppState, 'addEventListener');
  // Holds the promise of the latest take, so that the test can wait for its result after a code is
  // read.
  let taking = Promise.resolve();
  const { result } = renderHook(() =>
    useCodeReader({
      isFree: true,
      onBook: (code, stayed) => (taking = takeByIsbn(visit, code, () => {}, stayed)),
      onOther: () => {},
      pauseMs: 0,
    }),
  );
  const isHereAt = async (second: number) => {
    setClock(`2024-05-01 10:00:${second}`);
    // Another book lies beside it.
    for (const code of [isbn, '9780000000019']) {
      result.current(code, 'ean13');
      await taking;
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
    return isOnShelf('duck');
  };
  expect(await isHereAt(10)).toBe(false);
  await takeBack(visit, visit.get().marks[0]!);
  // The book is seen every two seconds, so it counts as having stayed, and the undo holds.
  for (const second of [12, 14, 16]) expect(await isHereAt(second)).toBe(true);
  // The phone was locked meanwhile.
  setClock('2024-05-01 10:00:30');
  // Tells the listeners that the app is active again. The gap from second 16 to 31 then doesn't
  // count as the book having been away.
  for (const [, tell] of listen.mock.calls) tell('active');
  expect(await isHereAt(31)).toBe(true);
  // Nine seconds without a sighting and without a locked phone end the stay, so the same code
  // takes the book off again.
  expect(await isHereAt(40)).toBe(false);
});

test('a barcode that takes nothing off the shelf says why', async () => {
  const visit = await openPage('given');
  let asked: FoundBook[] = [];
  const says = async (isbn: string) => {
    await takeByIsbn(visit, isbn, (books) => (asked = books));
    return visit.get().banner?.text;
  };
  // The first scan takes the owl off, so the second finds its mark in this visit.
  await says('400');
  expect(await says('400')).toBe(t.alreadyDone);
  expect(await says('600')).toBe(t.notOnShelf);
  // No book has this number, yet the answer is the same as for a known book that isn't on the
  // shelf.
  expect(await says('700')).toBe(t.notOnShelf);
  await says('500');
  // Sorted, because the order of the found books isn't part of what is tested.
  expect(asked.map(({ id }) => id).sort()).toEqual(['cock', 'hen']);
  const picked = openAwayVisit('given');
  await takeAway(picked, asked[0]!);
  // One of the two books is gone, so the code now fits a single book on the shelf. Because the
  // barcode has stayed in view, that one must not follow without a question.
  await takeByIsbn(picked, '500', () => {}, true);
  expect(picked.get().marks).toHaveLength(1);
  // Asking which book is meant took nothing off in the first visit.
  expect(visit.get().marks.map(({ bookId }) => bookId)).toEqual(['owl']);
  expect(leftBehind(visit.get())).toEqual([]);

  // A new visit has no mark for the owl, so the answer comes from the stored state and differs
  // from alreadyDone.
  const later = await openPage('given');
  await takeByIsbn(later, '400', () => {});
  expect(later.get().banner?.text).toBe(t.alreadyAway);
});
