/*
 * Sends photos of a family's own set and checks whether the set turns into a catalogue box or the
 * user is told why not. `shoot` shelves the books, creates the set and returns while the photo is
 * still being read, so a test can change something in the meantime. `done` then lets time pass
 * until reading has ended and a notice has come. The subscription that fills `reading` is made
 * once and serves all tests.
 */
import { wipeLocalScope } from '@/api/scope';
import { getCapsuleState } from '@/capsule';
import { markAway } from '@/store/away';
import { setBookLocation } from '@/store/book-places';
import { createFamilySet } from '@/store/family-sets';
import { ensureAllOnShelf } from '@/store/shelf';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { ENTRIES, idOf } from '../../service/catalogue/books';
import { passTimeUntil, setClock } from '../../tests/support/clock';
import { coverPhoto, photoFile, plainPhoto } from '../../tests/support/photos';
import { insertBooks, rowsOf } from '../../tests/support/rows';
import { answerOf, serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { submitSetPhotosInBackground, subscribeSetPhotos } from './set-photos';

/**
 * The first box in the list that has no `members`.
 */
const setKey = ENTRIES.find(({ kind, members }) => kind === 'set' && !members)!.key;
/**
 * A volume names its box in `set[0]`; all other entries give an empty list, which `flatMap` drops.
 * The first two volumes are kept.
 */
const [first, second] = ENTRIES.flatMap(({ key, set }) => (set?.[0] === setKey ? key : []));
let service: TestService;
let reading: string[] = [];
subscribeSetPhotos((setIds) => (reading = setIds));

beforeEach(async () => {
  setClock('2026-03-02T10:00:00');
  // Reads the clock at each call, so the service follows the faked time as the phone does.
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
});
afterEach(async () => {
  // Lifted first, so that a sync still under way isn't held up by a test's broken connection.
  service.between = null;
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
});

async function shoot(
  title: string,
  photo: Promise<string>,
  keys = ['thunder', 'slow-train'],
): Promise<string> {
  const ids = keys.map(idOf);
  await insertBooks(...ids.map((id) => ({ id })));
  await ensureAllOnShelf(ids);
  const setId = await createFamilySet(title, ids);
  const photos = { setId, title, uris: [await photoFile(photo)] };
  // Fakes the timers, also those for the photos that are sent below.
  await passTimeUntil(() => true, service);
  void submitSetPhotosInBackground(photos);
  // Sent twice on purpose: the tests still expect a single notice.
  void submitSetPhotosInBackground(photos);
  // Waits by turns of the event loop and not by time, since the timers are faked.
  while (reading.length === 0) await new Promise(setImmediate);
  return setId;
}
async function done(): Promise<void> {
  // Both are needed: an empty `reading` alone doesn't show that the user has been told.
  await passTimeUntil(() => reading.length === 0 && told().length > 0, service);
  await service.idle();
  await waitForSyncIdle();
}
const told = () =>
  getCapsuleState()
    .inbox.filter(({ route }) => /^.(book|family-set)/.test(route ?? ''))
    .map(({ title, detail, route }) => [title, detail, route]);

test('a family set whose box is recognised becomes the catalogue’s, and the sync tells of it', async () => {
  let losses = 0;
  service.between = async ({ path }, answer) => {
    const reply = await answer();
    // Loses just the first answer about photos: `losses` is 0 then and at least 1 afterwards. The
    // service has already done its part, so the phone has to cope with a repeat.
    if (path.includes('photos') && losses++ < 1) throw new Error('connection reset');
    return reply;
  };
  await ensureAllOnShelf([first!, setKey].map(idOf));
  for (const key of [first!, setKey]) await setBookLocation(idOf(key), 'basket');
  const setId = await shoot('翻翻书', coverPhoto(setKey), [first!, second!, 'thunder']);
  await done();
  expect(told()).toMatchObject([
    [expect.stringContaining('翻翻书'), expect.anything(), `/book/${idOf(setKey)}`],
  ]);
  expect(await rowsOf('family_sets')).toMatchObject([{ id: setId, deleted: 1 }]);
  const filed = await rowsOf('family_books', `set_id = '${idOf(setKey)}'`);
  // Only the two volumes from the family's set are filed under the box, and the first has lost its
  // own place in the basket.
  expect(filed.map((row) => row.location_id)).toEqual([null, null]);
  // The box, its four other volumes, and the book that is none of its volumes.
  expect(await rowsOf('family_books', 'set_id IS NULL')).toHaveLength(6);
});

test('a box takes only its own books out of the family’s set', async () => {
  const setId = await shoot('床头', coverPhoto(setKey), [first!, second!, 'thunder', 'slow-train']);
  // Happens while the photo is still being read. The volume is filed under the box all the same.
  await markAway(idOf(second!), 'given');
  await syncFresh();
  await done();
  expect(told()).toMatchObject([
    [expect.stringContaining('认出来了'), null, `/family-set/${setId}`],
  ]);
  const filed = (await rowsOf('family_books')).map((row) => [row.book_id, row.set_id]);
  expect(Object.fromEntries(filed)).toEqual({
    [idOf(first!)]: idOf(setKey),
    [idOf(second!)]: idOf(setKey),
    [idOf('thunder')]: setId,
    [idOf('slow-train')]: setId,
  });
});

// A `null` in the last column means that the detail may be anything.
test.each([
  ['of one book', coverPhoto('thunder'), '这张是', null],
  ['of somebody else’s box', coverPhoto(setKey), '没看出是哪一套', null],
  ['of nothing', plainPhoto(), '照片没读出来', '《一套》 · 字没看清，光线好一点、离近一点再拍'],
])('a photo %s is explained', async (_, photo, title, detail) => {
  await shoot('一套', photo);
  await done();
  expect(told()).toEqual([
    [expect.stringContaining(title), detail ?? expect.anything(), expect.anything()],
  ]);
  // Since no box was recognised, the family keeps its set.
  expect(await rowsOf('family_sets', 'deleted = 0')).toHaveLength(1);
});

test('minutes without an answer end nothing; an answer that the photo is still read does', async () => {
  const setId = await shoot('一套', coverPhoto('thunder'));
  service.between = ({ path }, answer) =>
    path.includes('photos/') ? Promise.reject(new Error('offline')) : answer();
  // Eight minutes of failed requests: the set is still being read and nothing has been told.
  const later = Date.now() + 8 * 60_000;
  await passTimeUntil(() => Date.now() > later, service);
  expect([reading, told()]).toEqual([[setId], []]);
  // Now the service does answer, but only that it is still reading. After so long a time this ends
  // the wait, which a lost connection didn't.
  service.between = async ({ path }, answer) =>
    path.includes('photos/') ? answerOf(200, { status: 'running' }) : answer();
  await done();
  expect(told()).toEqual([['照片没读出来', '《一套》 · 过一会儿再试', `/family-set/${setId}`]]);
});

test('a photo of another family is neither sent nor told of', async () => {
  await shoot('一套', coverPhoto('thunder'));
  // Another family signs in while the photo is under way. It must see neither the photo nor a
  // notice, and `reading` must be empty again.
  await signIn(service, '13800000002');
  const later = Date.now() + 60_000;
  await passTimeUntil(() => Date.now() > later, service);
  expect(service.heard.filter((line) => line.includes('photos'))).toEqual([]);
  expect([reading, told()]).toEqual([[], []]);
});
