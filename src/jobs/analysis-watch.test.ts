/*
 * Runs the analysis watch against the test service, with a clock that the tests move by hand. A
 * test starts a watch, passes some time, calls `look` to have the watch check again, and reads the
 * resulting notices through `told`. `service.between` stands between phone and service to simulate
 * lost connections and refusals. The clock, the service and the watches are shared state, so they
 * are set up before each test and cleared after it.
 */
import { requestEnrich } from '@/api/books';
import { setToken } from '@/api/token';
import { getCapsuleState } from '@/capsule';
import { addLocalBook } from '@/store/scanned-books';
import { upsertChild } from '@/store/children';
import { addWishlist } from '@/store/wishlist';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { ENTRIES, idOf } from '../../service/catalogue/books';
import { setClock } from '../../tests/support/clock';
import { rowsOf } from '../../tests/support/rows';
import { answerOf, serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import {
  dismissAllAnalysisWatches,
  resumeAnalysisWatch,
  subscribeAnalysisSaved,
  watchAnalysis,
  watchRequestedAnalysis,
} from './analysis-watch';

const unread = ENTRIES.find((entry) => entry.unread && entry.summary)!;
const grownUp = ENTRIES.find((entry) => entry.audience === 'adult')!;
const bookId = idOf(unread.key);
let service: TestService;
let now: number;

beforeEach(async () => {
  now = new Date(2026, 2, 2, 10).getTime();
  // Sets the clock without moving it, before the service is created, since the service reads the
  // time from `Date.now()` too.
  passTime(0);
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
});
afterEach(async () => {
  // Interception ends first, so that the syncs awaited below get ordinary answers. The watches are
  // dismissed so that none carries over into the next test.
  service.between = null;
  await dismissAllAnalysisWatches();
  await waitForSyncIdle();
  await service.close();
});

function passTime(seconds: number): void {
  now += seconds * 1000;
  setClock(new Date(now).toISOString());
}
const told = () =>
  getCapsuleState()
    .inbox.filter(({ route }) => route?.startsWith('/book/'))
    .map(({ title, detail }) => [title, detail]);

/** The first call may only wait for a check that is already running, so there is a second one. */
async function look(): Promise<void> {
  await resumeAnalysisWatch();
  await resumeAnalysisWatch();
}

test('an evaluation is reported when it is there, however long the phone was offline', async () => {
  await upsertChild({ name: 'Mia', birthday: '2022-02-02' });
  const saved: string[] = [];
  subscribeAnalysisSaved((id) => saved.push(id));
  await requestEnrich(bookId);
  await watchRequestedAnalysis(bookId, unread.title, { note: '页码照片' });
  // `save` calls the listener once for each distinct id. A single entry therefore shows that the
  // book was stored under the id that was asked for.
  expect(saved).toEqual([bookId]);

  service.between = () => Promise.reject(new Error('offline'));
  // Twenty minutes is past the watch's limit of ten, but `check` returns before it looks at the
  // limit if there was no answer. The entry stays, and the next answer can still end it as
  // `ready`.
  passTime(20 * 60);
  await look();
  expect(told()).toEqual([]);
  service.between = null;
  await look();
  // Mia was born on 2 February 2022 and the clock stands at 2 March 2026, so she is 4. The watch's
  // note comes last.
  const detail = expect.stringMatching(/^建议共读 .* · Mia 4岁.* · 页码照片$/);
  expect(told()).toEqual([[`《${unread.title}》分析好了`, detail]]);
});

test('what cannot be evaluated says so to who asked for it, and a wished book says nothing', async () => {
  await addWishlist(bookId, null, 'detail');
  await addLocalBook({ isbn: null, title: '外公的梯子' });
  await syncFresh();
  const [own] = await rowsOf<{ id: string }>('books', `title = '外公的梯子'`);
  const ids = [own!.id, idOf(grownUp.key), bookId];
  for (const id of ids) {
    await requestEnrich(id);
    // Only the family's own book is marked as wanted. Without that mark, the status `unknown`
    // would end its watch silently.
    await watchAnalysis(id, '它', { isWanted: id === own!.id });
  }
  // 26 seconds is far below the ten-minute limit, so “还没分析完” comes from `later` here, which shares
  // its title with `gaveUp`.
  passTime(26);
  await look();
  // The notices use the books' present titles, not the one that the watches began with.
  const titles = [`《${grownUp.title}》像是给大人读的书`, '《外公的梯子》还没分析完'];
  expect(told().map(([title]) => title)).toEqual(titles);
});

test('an evaluation that comes late takes “still not analysed” out of the inbox', async () => {
  service.between = async ({ path }, answer) =>
    path.endsWith('preview') ? answerOf(403) : answer();
  await watchAnalysis(bookId, '它');
  passTime(20 * 60);
  await look();
  // A refused preview brings no book, so the notice falls back on the title that the watch was
  // started with.
  expect(told().map(([title]) => title)).toEqual(['《它》还没分析完']);
  service.between = null;
  await addWishlist(bookId, null, 'detail');
  await requestEnrich(bookId);
  // The watch ended with its notice, so no `look` follows here: the sync alone has to bring the
  // finished evaluation and clear the inbox.
  passTime(26);
  await syncFresh();
  await waitForSyncIdle();
  // The notice leaves the inbox a moment after the sync.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(told()).toEqual([]);
});

test('a wait in vain that nobody asked for ends on the page, too, without a word', async () => {
  await addLocalBook({ isbn: '9799900000018', title: '外公的梯子' });
  await syncFresh();
  const ladder = async () => (await rowsOf('books', `title = '外公的梯子'`))[0]!;
  const id = String((await ladder()).id);
  await requestEnrich(id);
  await watchRequestedAnalysis(id, '外公的梯子');
  expect(await ladder()).toMatchObject({ ai_status: 'pending' });
  passTime(26);
  // Nobody marked this evaluation as wanted, so `check` stores the service's answer and cancels
  // the watch. That turns the stored `pending` into `none` without a notice.
  await look();
  expect(await ladder()).toMatchObject({ ai_status: 'none' });
  expect(told()).toEqual([]);
});

test('only an answer can end the wait, and nobody waits while signed out', async () => {
  await requestEnrich(bookId);
  await watchAnalysis(bookId, '它');
  await setToken(null);
  // The watch is now older than ten minutes, so from here on the first final answer without a
  // finished evaluation ends it.
  passTime(20 * 60);
  await look();
  expect(told()).toEqual([]);

  await signIn(service);
  const refuse = (status: number) => {
    service.between = async ({ path }, answer) =>
      path.endsWith('preview') ? answerOf(status) : answer();
  };
  // Neither status counts as final, so the watch outlives both although its time is up.
  for (const status of [503, 429]) {
    refuse(status);
    await look();
  }
  expect(told()).toEqual([]);
  refuse(403);
  await look();
  expect(told()).toMatchObject([['《它》还没分析完', expect.anything()]]);
});
