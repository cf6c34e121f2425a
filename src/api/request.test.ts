/*
 * Runs the request layer against a mocked `fetch` and checks which address and headers leave the
 * app, and which `ApiError` comes back when an exchange goes wrong. A test first sets what `ask`
 * answers, then makes a call, often through `failure`, which turns the expected rejection into a
 * value to compare. Server address, token, guest flag and online state are shared by the modules
 * under test, so they are set anew before each test. The last test checks how cover addresses are
 * built instead.
 */
import { setOnline } from '../../tests/support/network';
import { setNamePublic } from './account';
import { fetchAbout } from './content';
import { coverUri } from './covers';
import { ApiError, errorText, isConnectionLost, isDefinitiveMiss, isFinal } from './errors';
import { setChildDevicePerm, setRelation, setRequireApproval, updateMemberPerms } from './family';
import { setGuestFlag } from './guest';
import { adoptCoverCdn, setServerUrl } from './server';
import { lookupBook } from './scanning';
import { bookPreview } from './books';
import { path, request } from './request';
import { setToken } from './token';

const ask = jest.fn<Promise<unknown>, [url: string, init: RequestInit]>();
globalThis.fetch = ask as unknown as typeof fetch;

/**
 * The header lookup ignores the name it is given, so `reason` comes back for whichever header is
 * read, `X-Auth-Reason` among them.
 */
const answers = (status: number, text: string, reason: string | null = null) =>
  ask.mockResolvedValue({ status, text: async () => text, headers: { get: () => reason } });

// The address has a space in front and slashes at its end on purpose: the addresses expected below
// hold only if both are removed.
beforeEach(async () => {
  ask.mockReset();
  setOnline(true);
  setGuestFlag(false);
  await setServerUrl(' https://books.example/api// ');
  await setToken('secret');
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

/**
 * Both handlers go into one `then`, so the error thrown for an unexpected success isn't caught by
 * the second handler and fails the test.
 */
const failure = async (asked = request('/me')): Promise<ApiError> =>
  asked.then(
    () => Promise.reject(new Error('did not fail')),
    (error) => error,
  );

// Encoding turns the slash into `%2F` and the question mark into `%3F`, so the whole id stays one
// segment between `/books/` and `/preview`.
test('an id from outside leads to no other address', async () => {
  answers(200, '{}');
  await bookPreview('../me/deactivate?x=');
  expect(ask.mock.calls[0]![0]).toBe(
    'https://books.example/api/books/..%2Fme%2Fdeactivate%3Fx%3D/preview',
  );
  ask.mockClear();
  // These ids can't be made harmless by encoding: dots stay as they are, and `encodeURIComponent`
  // throws on half a surrogate pair. `path` gives an empty text instead, which `request` refuses
  // with 404 before it calls `fetch`.
  expect(['..', '.', '', '\ud800'].map((id) => path`/books/${id}/cover`)).toEqual(['', '', '', '']);
  expect(await failure(bookPreview('..'))).toMatchObject({ status: 404 });
  expect(ask).not.toHaveBeenCalled();
});

test('what needs an account is refused before anything is sent', async () => {
  answers(200, '{"about":{"title":"Hello"}}');
  setGuestFlag(true);
  expect(await failure()).toMatchObject({ status: 401, isAuthError: true, familyGone: false });
  expect(ask).not.toHaveBeenCalled();
  expect(await fetchAbout('en')).toEqual({ title: 'Hello' });
  expect(ask.mock.calls[0]![1].headers).not.toHaveProperty('Authorization');

  setGuestFlag(false);
  await setToken(null);
  expect(errorText(await failure())).toBe('未登录');
});

test.each([
  [409, '{"detail":"No","code":"busy","params":[1]}', null, { message: 'No', params: {} }],
  [401, '{"detail":"Gone"}', 'family-gone', { familyGone: true, message: 'Gone' }],
])('a refusal with status %i', async (status, text, reason, expected) => {
  answers(status, text, reason);
  expect(await failure()).toMatchObject({ status, ...expected });
});

// Status 0 replaces the one received, so a 401 from a hotspot doesn't count as a sign-out, nor a
// 404 as proof that something doesn't exist. The received number survives only in the message.
test.each([
  [200, '<html>', '连不上服务器'],
  [401, '', '401'],
  [401, '{"detail":"Sign in","code":"auth_missing"}', '401'],
  [413, '<html>', '413'],
  [404, '{"detail":"No","code":""}', 'No'],
])('a stranger’s answer with status %i is none of the service', async (status, text, told) => {
  answers(status, text);
  const error = await failure();
  expect(error).toMatchObject({ status: 0, message: expect.stringContaining(told) });
  expect([isFinal(error), isDefinitiveMiss(error)]).toEqual([false, false]);
});

test('the user reads the app’s own text for a known code', () => {
  const refused = (code: string) => new ApiError(429, 'as sent', null, code, { minutes: 7 });
  expect(errorText(refused('login_locked'))).toContain('7');
  // `toString` exists on every plain object, so a careless lookup by code would find an inherited
  // function instead of no text.
  expect(errorText(refused('toString'))).toBe('as sent');
  expect(errorText('plain')).toBe('plain');
  for (const full of [
    'Error code 13: database or disk is full',
    'Error code 10: disk I/O error',
    'Encountered disk full while committing transaction.',
    'Encountered full disk while opening backing store for indexedDB.open.',
  ]) {
    const error = `Call to function 'NativeStatement.runAsync' has been rejected.
→ Caused by: ${full}`;
    expect(errorText(new Error(error))).toMatch(/^这台设备的存储空间满了/);
  }
});

// Both texts fail to parse, but one starts like JSON and the other is empty, which `readAnswer`
// takes for a broken connection. The `<html>` above starts differently and gets another error.
test.each(['{"books":[{"id":"a', ''])('an answer that broke off at “%s” is none', async (text) => {
  answers(200, text);
  expect(await failure()).toMatchObject({ status: 0, reason: 'connection-lost' });
});

// The message counts before the online state: a reset is a lost connection even if its text
// mentions a timeout. The same vague "request failed" gives `offline` or no reason, depending on
// the state alone.
test.each([
  ['Connection reset by peer', true, 'connection-lost'],
  ['网络连接已中断。', true, 'connection-lost'],
  ['socket closed after timeout', true, 'connection-lost'],
  ['Network is unreachable', true, 'offline'],
  ['Network request failed', false, 'offline'],
  ['Network request failed', true, null],
])('%s, online: %s', async (message, online, reason) => {
  setOnline(online);
  ask.mockRejectedValue(new Error(message));
  const error = await failure(lookupBook('978'));
  expect(error).toMatchObject({ status: 0, reason });
  expect(isConnectionLost(error)).toBe(reason === 'connection-lost');
});

const neverAnswer = () =>
  ask.mockImplementation(
    (_, { signal }) =>
      new Promise((_resolve, reject) => {
        signal!.addEventListener('abort', () => reject(new Error('Aborted')));
      }),
  );

// The second exchange ignores the abort signal, so only the `tooLate` promise in `request` can end
// that wait.
test.each([
  ['that ends then', neverAnswer],
  ['that goes on all the same', () => ask.mockReturnValue(new Promise(() => {}))],
])('an answer that takes too long is given up, with an exchange %s', async (_, wait) => {
  wait();
  const error = await failure(request('/me', { timeoutMs: 10 }));
  expect(error).toMatchObject({ status: 0, reason: null });
  expect(error.message).toContain('没等到');
});

// The text has 27 bytes, sent 10 ms apart, so it takes at least 270 ms, well over the limit of
// 150. It arrives because each part starts the wait anew. Single bytes also split the Chinese
// characters, which take three bytes each, so decoding has to carry over between parts.
test('a large answer may take as long as it needs, while parts of it come', async () => {
  const bytes = new TextEncoder().encode('{"title":"小熊和外婆"}');
  const body = new ReadableStream({
    async start(answer) {
      for (const byte of bytes) {
        await new Promise((resolve) => setTimeout(resolve, 10));
        answer.enqueue(Uint8Array.of(byte));
      }
      answer.close();
    },
  });
  ask.mockImplementation(async () => new Response(body));
  expect(await request('/me', { timeoutMs: 150 })).toEqual({ title: '小熊和外婆' });
});

// The fake clock moves only 20 seconds, far less than the default wait of 180. A choice sent
// without its own shorter limit would still be pending, and the test would hang at `await failed`.
test('a choice that gets no answer holds up the next one for seconds, not for minutes', async () => {
  neverAnswer();
  jest.useFakeTimers();
  const choices = [
    setNamePublic(false),
    setRequireApproval(true),
    setRelation('Grandma'),
    updateMemberPerms('dad', { log: false }),
    setChildDevicePerm('mia', 'plan', true),
  ];
  const failed = Promise.all(choices.map(failure));
  await jest.advanceTimersByTimeAsync(20_000);
  jest.useRealTimers();
  for (const error of await failed) expect(error).toMatchObject({ status: 0 });
});

test('covers come from their own server once there is one', async () => {
  const small = () => coverUri('/covers/a.webp', 'thumb');
  expect(small()).toBe('https://books.example/api/thumbs/a.webp');
  await adoptCoverCdn({ base: 'https://img.example/', thumb: '!s' });
  expect([small(), coverUri('/covers/a.webp')]).toEqual([
    'https://img.example/a.webp!s',
    'https://img.example/a.webp',
  ]);
  // An answer that names no cover server leaves the adopted one in place.
  await adoptCoverCdn(undefined);
  expect(small()).toContain('img.example');
  await adoptCoverCdn({ base: 'http://img.example', thumb: '' });
  expect(small()).toContain('books.example');
  expect(coverUri('https://elsewhere.example/a.jpg')).toBeNull();
});
