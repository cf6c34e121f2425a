/*
 * Tests how books and their sets get onto the family's shelf: when a question is due, what it
 * offers, and what is stored and announced afterwards. Each test signs in to its own test service
 * and works on the phone's real store modules. Several tests hold the service's answers back
 * through service.between, to see what happens while a lookup is still running. Titles and notices
 * are compared in Chinese.
 */
import { waitFor } from '@testing-library/react-native';

import { tellLocalScopeWiped } from '@/lib/scope';
import { SET_NONE } from '@/lib/shelf-fold';
import { markAway } from '@/store/away';
import { getBook } from '@/store/books';
import { resetLocalData } from '@/store/db';
import { ensureLender } from '@/store/lenders';
import { addReadingLog } from '@/store/reading-logs';
import { assignToCatalogSet, getShelfSetId, setShelfSetId } from '@/store/set-shelving';
import { countShelfBooks, ensureOnShelf, listShelfBookIds } from '@/store/shelf';
import { strings } from '@/strings';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { idOf } from '../../../service/catalogue/books';
import { rowsOf } from '../../../tests/support/rows';
import { serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { told } from '../../../tests/support/told';
import { followSet } from './follow-set';
import { loadLeaveAsk, noteShelfDeclined, shelfAskDue } from './leave-ask';
import { askRows, loadSetAsk, setBody, setShelfTally } from './set-ask';
import { forgetSetRefs } from './set-refs';
import { shelveFromAsk, shelveSetPick } from './shelve';

const t = strings('zh');
const box = idOf('bedtime-box');
const train = idOf('slow-train');
const thunder = idOf('thunder');
const [spring, summer] = ['garden-spring', 'garden-summer'].map(idOf) as [string, string];
let service: TestService;

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await waitForSyncIdle();
  for (const id of [train, thunder, spring, summer]) await setBody(id);
  await told();
});
// The sync has to end first, or it could still be running when the service closes and the data is
// reset. The last call makes the next test ask for sets anew.
afterEach(async () => {
  await waitForSyncIdle();
  await service.close();
  await resetLocalData();
  tellLocalScopeWiped();
});

/**
 * Cuts each row down to the set's id and restN.
 */
const askOf = async (id: string, all = false) =>
  askRows(await loadSetAsk((await getBook(id))!, { all })).map(({ setId, restN }) => [
    setId,
    restN,
  ]);

/** The notices about books. The service's own news is left out. */
const toldOfBooks = async () => (await told()).filter(([, , route]) => route?.startsWith('/book/'));

test('the set is asked for where the family has to decide', async () => {
  // restN counts the volumes that the family doesn't have, the asked book included: 5 of 5 in the
  // box, 4 of 4 in the garden set.
  expect(await askOf(train)).toEqual([[box, 5]]);
  expect(await askOf(summer)).toEqual([[idOf('garden'), 4]]);

  // The family has another book of each set by now. So a new book goes with its set without a
  // question.
  await ensureOnShelf(thunder);
  // thunder is filed in its set by hand, while spring is only put on the shelf. Either is enough
  // to end the question.
  await assignToCatalogSet(box, [thunder]);
  await ensureOnShelf(spring);
  expect([await askOf(train), await askOf(summer)]).toEqual([[], []]);
  // The service doesn't know of these books yet, but the phone counts them.
  expect(await askOf(train, true)).toEqual([[box, 4]]);
  // With all set, the rows come back in spite of the held book, and one of four held leaves 3.
  expect(await askOf(summer, true)).toEqual([[idOf('garden'), 3]]);
  expect(await setShelfTally(idOf('garden'))).toEqual({ held: 1, total: 4 });
});

test('a book follows the one set of the family’s that lists it, unless somebody has filed it', async () => {
  await ensureOnShelf(train);
  await followSet(train);
  // No other book of the box is on the shelf yet, so there is no set to follow.
  expect(await getShelfSetId(train)).toBeNull();

  await ensureOnShelf(thunder);
  await assignToCatalogSet(box, [thunder]);
  // SET_NONE is a decision to leave the book outside sets, and followSet respects it. Null means
  // that nobody has decided, so the same call files the book below.
  await setShelfSetId([train], SET_NONE);
  await followSet(train);
  expect(await getShelfSetId(train)).toBe(SET_NONE);
  await setShelfSetId([train], null);
  await followSet(train);
  expect(await getShelfSetId(train)).toBe(box);
});

test('a slow service holds nobody up, and its answer counts the next time', async () => {
  // The promise's executor runs at once, so release is the real resolver before anything can call
  // it. Only requests for sets are held back.
  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  service.between = async ({ path }, answer) => {
    if (path.endsWith('/sets')) await held;
    return answer();
  };
  // Has to return while the answer is still held; if askOf waited for it, the test would hang
  // here.
  expect(await askOf(train)).toEqual([]);
  release();
  await service.idle();
  expect(await askOf(train)).toEqual([[box, 5]]);
  const asked = () => service.heard.filter((request) => request.endsWith(`${train}/sets`)).length;
  // Still one request after two calls: the second used the answer that came late.
  expect(asked()).toBe(1);
  // Another family has other books, so the service is asked again.
  tellLocalScopeWiped();
  await askOf(train);
  expect(asked()).toBe(2);
});

test('a book is asked about when it is new to the family or has been away, and only once', async () => {
  // The target is the box, not the single book, because none of its volumes is held.
  expect(await loadLeaveAsk(train)).toMatchObject({ target: box, set: { heldN: 0 } });
  const log = await addReadingLog(train, null, 5);
  // A reading log is enough to make the book no longer new. The same log, handed to shelfAskDue in
  // its list, doesn't stop the question there.
  expect(await loadLeaveAsk(train)).toBeNull();
  expect(await shelfAskDue(train, train, [null, log], true)).toBe(true);

  await ensureOnShelf(train);
  await markAway(train, 'returned');
  // For a book that has been away, the question is about the book itself, without its set.
  expect(await loadLeaveAsk(train)).toMatchObject({ target: train, set: null });
  noteShelfDeclined(train, box);
  expect(await loadLeaveAsk(train)).toBeNull();
});

test('a book that reaches the shelf while its set is looked up is not asked about', async () => {
  let release!: () => void;
  const held = new Promise<void>((resolve) => (release = resolve));
  service.between = async (_, answer) => {
    await held;
    return answer();
  };
  // Not awaited, as the service holds every answer until release is called.
  const asked = loadLeaveAsk(spring);
  // Makes sure that the lookup is under way before the book is shelved. Otherwise the book could
  // be there from the start, and the test would miss the case it is for.
  await waitFor(() => expect(service.heard.at(-1)).toContain(spring));
  await ensureOnShelf(spring);
  release();
  expect(await asked).toBeNull();
});

test('a borrowed book comes back to stay, and one that is alone stays alone', async () => {
  const library = await ensureLender('Library');
  // Taken from the lender by itself, the book is stored with SET_NONE, so it doesn't join the box.
  await shelveFromAsk(train, library, true);
  expect(await rowsOf('family_books')).toMatchObject([
    { book_id: train, location_id: library.id, set_id: SET_NONE },
  ]);
  // The return without a lender clears the location. toMatchObject also compares the length of the
  // list, so the old row is used again and no second one appears.
  await markAway(train, 'returned');
  await shelveFromAsk(train, null);
  expect(await rowsOf('family_books')).toMatchObject([{ location_id: null, deleted: 0 }]);
  expect(await toldOfBooks()).toEqual([
    [t.shelfAsk.addedBorrowed('Library'), '《小火车不着急》', `/book/${train}`],
    [t.addedToShelf, '《小火车不着急》', `/book/${train}`],
  ]);
  // The garden set has four books. Before a sync, this phone may know only two of them.
  await syncFresh();
  // The id is that of the set, and all its volumes come along: train and the four garden books
  // make 5.
  await shelveFromAsk(idOf('garden'), library);
  expect(await countShelfBooks()).toBe(1 + 4);
});

// The box itself gets onto the shelf only when the whole set is taken. The notice names the box
// and links to it in both cases; only its title differs.
test.each([
  ['some of a set', [thunder], false, [thunder], t.setShelf.added(1)],
  ['a whole set', [thunder, train], true, [box, thunder, train], t.addedToShelf],
])('%s comes onto the shelf together', async (_, volumes, whole, shelved, title) => {
  forgetSetRefs();
  await setBody(box);
  await shelveSetPick(box, volumes, whole, thunder, true);
  // Both lists are sorted because their order isn't part of the promise, and the copy leaves the
  // table's own array as it is.
  expect((await listShelfBookIds()).sort()).toEqual([...shelved].sort());
  expect(await getShelfSetId(thunder)).toBe(box);
  expect(await toldOfBooks()).toEqual([[title, '《月亮湾睡前礼盒（全5册）》', `/book/${box}`]]);
});
