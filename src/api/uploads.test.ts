/*
 * Checks how long uploads may take, when they are given up or tried once more, and how a cover job
 * is found again after its answer is lost. The platform's upload call and app state are replaced
 * by mocks, while the body files are really written and removed. Tests script each attempt's
 * outcome in advance. Most then run on a fake clock, so they must let the real file work finish
 * and the watchdogs start before they move time forward.
 */
import { type StartUpload, type UploadAnswer } from '@/platform/upload';

import { cache } from '../../tests/support/files';
import { sha256 } from '../../tests/support/random';

import { startIdentifyCover } from './scanning';
import { setServerUrl } from './server';
import { setToken } from './token';
import { foregroundWatchdog, uploadIdempotent, uploadTimeoutMs } from './uploads';

const mockUpload = jest.fn<ReturnType<StartUpload>, Parameters<StartUpload>>();
let mockActive = true;
const mockListeners = new Set<(active: boolean) => void>();

// Jest lifts this call above the imports and lets the factory use outer variables only if their
// names begin with `mock`. The arrow function reads `mockUpload` when an upload starts, not when
// the module loads, since the variable isn't set by then.
jest.mock('@/platform/upload', () => ({
  startUpload: (...args: Parameters<StartUpload>) => mockUpload(...args),
}));
jest.mock('@/platform/app-state', () => ({
  isAppActive: () => mockActive,
  onAppActive(listener: (active: boolean) => void) {
    mockListeners.add(listener);
    return () => mockListeners.delete(listener);
  },
}));

/**
 * Lets real file work go on while the other timers stand still. It needs the `setImmediate` that
 * `beforeEach` leaves unfaked.
 */
const immediate = () => new Promise((resolve) => setImmediate(resolve));

const setActive = (active: boolean) => {
  mockActive = active;
  mockListeners.forEach((listener) => listener(active));
};

/**
 * Scripts one attempt; several calls queue up in order. `end` runs only when the upload starts, so
 * a rejected promise meets its handler at once instead of counting as unhandled.
 */
const ends = (end: () => Promise<UploadAnswer | null>) =>
  mockUpload.mockImplementationOnce(() => ({ done: end(), cancel: () => {} }));
const lost = () => ends(() => Promise.reject(new Error('The network connection was lost')));

beforeAll(async () => {
  await setServerUrl('https://books.example');
  await setToken('secret');
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
beforeEach(() => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick'] });
  mockUpload.mockReset();
  setActive(true);
});
afterEach(() => jest.useRealTimers());

test('large bodies get the time that they need', () => {
  // One character rounds up to 1 s, is raised to the minimum of 60 s and gets the extra 30 s on
  // top. Next, 800,000 characters at 8000 a second give 100 s + 30 s, and 9,000,000 would give
  // 1155 s but stop at the cap of 600 s.
  expect(uploadTimeoutMs(['x'], 30_000)).toBe(90_000);
  expect(uploadTimeoutMs(['x'.repeat(400_000), 'x'.repeat(400_000)], 30_000)).toBe(130_000);
  expect(uploadTimeoutMs(['x'.repeat(9_000_000)], 30_000)).toBe(600_000);
});

test('time in the background does not count', () => {
  const bark = jest.fn();
  setActive(false);
  foregroundWatchdog(1000, bark);
  jest.advanceTimersByTime(3_600_000);
  setActive(true);
  // Uses up 600 of the 1000 ms, so 400 must be left after the second hour in the background.
  jest.advanceTimersByTime(600);
  setActive(false);
  jest.advanceTimersByTime(3_600_000);
  setActive(true);
  jest.advanceTimersByTime(399);
  expect(bark).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1);
  expect(bark).toHaveBeenCalledTimes(1);
  // Barking also ends the subscription to the app state.
  expect(mockListeners.size).toBe(0);
});

test('a lost connection leads to one more try, and no file stays behind', async () => {
  jest.useRealTimers();
  lost();
  ends(async () => ({ status: 200, body: '{"job_id":"a"}', headers: {} }));
  expect(await uploadIdempotent('/photos', { a: 1 }, 1000)).toEqual({ job_id: 'a' });
  const files = mockUpload.mock.calls.map(([, file]) => file);
  // Each attempt writes a file under a new random name and removes it before its promise settles.
  expect(new Set(files).size).toBe(2);
  expect(await Promise.all(files.map(cache.uri))).toEqual([null, null]);

  // The second loss goes to the caller, with no third try.
  lost();
  lost();
  await expect(uploadIdempotent('/photos', {}, 1000)).rejects.toMatchObject({
    reason: 'connection-lost',
  });
});

test('an upload that never moves is given up long before its time', async () => {
  let cancel!: () => void;
  const done = new Promise<null>((resolve) => (cancel = () => resolve(null)));
  mockUpload.mockImplementationOnce(() => ({ done, cancel }));
  const upload = uploadIdempotent('/photos', {}, 600_000);
  // Attached before the clock moves, so that the rejection already has a handler when it comes.
  const failed = expect(upload).rejects.toMatchObject({ status: 0, reason: null });
  // Two timers mean that both watchdogs run: the one for the whole time and the one for the first
  // progress. Time that passed earlier wouldn't count for them.
  while (jest.getTimerCount() < 2) await immediate();
  await jest.advanceTimersByTimeAsync(15_000);
  await failed;
});

test('an upload goes on for as long as it moves', async () => {
  let options!: Parameters<StartUpload>[2];
  let arrive!: (answer: UploadAnswer) => void;
  mockUpload.mockImplementationOnce((_url, _file, given) => {
    options = given;
    // If a watchdog cancelled the upload, the null answer would make it fail, and the test with
    // it.
    return { done: new Promise((resolve) => (arrive = resolve)), cancel: () => arrive(null!) };
  });
  const upload = uploadIdempotent('/photos', { photo: 'x'.repeat(300_000) }, 60_000);
  while (jest.getTimerCount() < 2) await immediate();
  // The last part may be most of the photo, if the system takes that at once.
  for (const seconds of [50, 50, 150]) {
    // Each progress starts the wait afresh, so 250 s in all can pass although the limit given is
    // 60 s.
    options.onProgress();
    await jest.advanceTimersByTimeAsync(seconds * 1000);
  }
  arrive({ status: 200, body: '{"id":"a"}', headers: {} });
  expect(await upload).toEqual({ id: 'a' });
});

test('on a line that has died, ten photographed pages are given up after eleven minutes', async () => {
  let options!: Parameters<StartUpload>[2];
  let end!: () => void;
  mockUpload.mockImplementationOnce((_url, _file, given) => {
    options = given;
    return { done: new Promise((resolve) => (end = () => resolve(null))), cancel: () => end() };
  });
  const pages = Array.from({ length: 10 }, () => 'x'.repeat(400_000));
  // 4,000,000 characters give a limit of 500 s. The single progress below replaces that wait with
  // a new one, which has to end within 660 s.
  const upload = uploadIdempotent('/photos', { pages }, uploadTimeoutMs(pages));
  const failed = expect(upload).rejects.toMatchObject({ status: 0, reason: null });
  while (jest.getTimerCount() < 2) await immediate();
  options.onProgress();
  await jest.advanceTimersByTimeAsync(660_000);
  await failed;
});

test('a cover whose answer was lost is asked for again by its hash', async () => {
  const asked: [at: number, body: object][] = [];
  const start = Date.now();
  globalThis.fetch = (async (url: string, init: RequestInit) => {
    if (!url.endsWith('identify-cover')) throw new Error('not now');
    // `Date.now` is faked too, so these times are exact and don't include the real time that the
    // files take.
    asked.push([Date.now() - start, JSON.parse(init.body as string)]);
    const body = asked.length === 1 ? '' : '{"job_id":"found"}';
    return { status: asked.length === 1 ? 404 : 200, text: async () => body, headers: new Map() };
  }) as unknown as typeof fetch;
  lost();
  lost();
  const job = startIdentifyCover('picture', { isbn: '978' });
  // Waits until both uploads have failed, which takes real time because of their files. By then
  // only the timer for the next try is left.
  while (mockUpload.mock.calls.length < 2 || jest.getTimerCount() !== 1) await immediate();
  await jest.advanceTimersByTimeAsync(20_000);
  expect(await job).toEqual({ job_id: 'found' });
  // The picture itself is left out, and its hash stands for it.
  const again = { image_base64: '', image_sha: await sha256('picture'), isbn: '978' };
  expect(asked).toMatchObject([
    [3000, again],
    [18_000, again],
  ]);

  // A refusal is an answer, so nothing was lost and no question by hash follows: the count stays
  // at two.
  ends(async () => ({ status: 413, body: '{"code":"image_too_large"}', headers: {} }));
  await expect(startIdentifyCover('too large')).rejects.toMatchObject({ status: 413 });
  expect(asked).toHaveLength(2);
});
