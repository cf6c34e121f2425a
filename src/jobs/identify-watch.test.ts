import { wipeLocalScope } from '@/api/scope';
import { getCapsuleState } from '@/capsule';
import { upsertChild } from '@/store/children';
import { kvGet } from '@/store/kv';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { isbnOf } from '../../service/catalogue/books';
import { elsewhere } from '../../service/catalogue/elsewhere';
import { setClock } from '../../tests/support/clock';
import { rowsOf } from '../../tests/support/rows';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import {
  dismissAllIdentifyWatches,
  isWatchingIdentify,
  queueLookupAndWatch,
  resumeIdentifyWatch,
} from './identify-watch';
import { listScanDrafts } from './scan-drafts';
import { resolveScannedIsbn } from './scanned-isbn';

const [mole, , ladder] = elsewhere.map(isbnOf);
const unknown = '9799900000018';
let service: TestService;
let now: number;

beforeEach(async () => {
  now = new Date(2026, 2, 2, 10).getTime();
  passTime(0);
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
});
afterEach(async () => {
  await waitForSyncIdle();
  await wipeLocalScope();
  await service.close();
});

function passTime(seconds: number): void {
  now += seconds * 1000;
  setClock(new Date(now).toISOString());
}
const offline = () => void (service.between = () => Promise.reject(new Error('offline')));
const told = () =>
  getCapsuleState().inbox.flatMap(({ title, route }) => (route?.startsWith('/book/') ? title : []));

/** A while later the phone looks again, once what it does by itself has ended. */
async function after(seconds: number): Promise<void> {
  passTime(seconds);
  await syncFresh();
  await resumeIdentifyWatch();
  await resumeIdentifyWatch();
}

test('a book scanned in a dead spot is looked for once the phone is back, and reported once', async () => {
  offline();
  const scan = await resolveScannedIsbn(mole!);
  expect(scan).toMatchObject({ isNew: true, status: 'identifying' });
  await after(7 * 60);
  expect(told()).toEqual([]);
  expect(await isWatchingIdentify(scan.bookId)).toBe(true);

  service.between = null;
  await after(40 * 60);
  expect(told()).toEqual([]);
  await after(16);
  expect(told()).toEqual(['《鼹鼠邮局》认出来了']);
  await after(26);
  expect(told()).toEqual(['《鼹鼠邮局》分析好了', '《鼹鼠邮局》认出来了']);
  expect(await kvGet('identify_watch')).toBe('[]');
});

test('a proposal is asked about, a miss is told, and a lost answer is neither', async () => {
  const doubtful = await resolveScannedIsbn(ladder!);
  await resolveScannedIsbn(unknown);
  service.between = ({ path }, answer) =>
    path.includes('proposal') ? Promise.reject(new Error('connection reset')) : answer();
  await after(10 * 60);
  expect([await listScanDrafts(), told()]).toEqual([[], []]);

  service.between = null;
  await after(1);
  expect(await listScanDrafts()).toMatchObject([
    { kind: 'name', source: 'ai-lookup', bookId: doubtful.bookId, title: '外公的梯子' },
  ]);
  expect(told()).toEqual(['这本还是没查到']);
});

test('the reading of a check-in is logged when the service names the book', async () => {
  const child = await upsertChild({ name: 'Mia', birthday: '2022-02-02' });
  const { bookId } = await resolveScannedIsbn(mole!);
  await dismissAllIdentifyWatches();
  await queueLookupAndWatch(bookId, { isbn: mole, intent: 'checkin', childId: child });
  await after(16);
  await after(1);
  expect(await rowsOf('reading_logs')).toMatchObject([
    { book_id: bookId, child_id: child, read_at: '2026-03-02 10:00:00' },
  ]);
});

test('what is found for one family is not told to the next', async () => {
  const { bookId } = await resolveScannedIsbn(mole!);
  passTime(16);
  let arrives = () => {};
  const asked = new Promise<void>((resolve) => {
    service.between = async ({ path }, answer) => {
      if (path !== '/sync') return answer();
      resolve();
      await new Promise<void>((go) => (arrives = go));
      return answer();
    };
  });
  const look = resumeIdentifyWatch();
  await asked;
  await wipeLocalScope();
  service.between = null;
  arrives();
  await look;
  expect(told()).toEqual([]);
  expect(await isWatchingIdentify(bookId)).toBe(false);
});
