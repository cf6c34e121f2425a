/*
 * Sends a running service requests that are too large, stuck, too many or malformed, and checks
 * what is refused and who else is still served. The tests share one service and the room it
 * counts, so a test that leaves requests stuck has to end them and wait until their room is free.
 */
import { once } from 'node:events';
import { request } from 'node:http';
import { connect } from 'node:net';

import { testService } from '../test-client';

type Running = Awaited<ReturnType<typeof testService>>;
let service: Running;
beforeAll(async () => void (service = await testService({ webRoot: 'public' })));
afterAll(() => service.close());

/**
 * The body goes out as it is, so it can be broken JSON. `from` plays the sender's address.
 */
const send = async (path: string, body: string, token = '', from = '203.0.113.1') => {
  const headers = {
    'Content-Type': 'application/json',
    'X-Forwarded-For': from,
    ...(token && { Authorization: `Bearer ${token}` }),
  };
  return (await fetch(service.api + path, { method: 'POST', headers, body })).status;
};

test('nothing is read from strangers, and much only where pictures are taken', async () => {
  // About 5 MB is over BODY_LIMIT but within UPLOAD_LIMIT: `/sync` says 413, while `/me/avatar`
  // reads it all and finds no JPEG in it, hence 415.
  const large = JSON.stringify({ image_base64: 'A'.repeat(5_000_000) });
  expect(await send('/me/avatar', large)).toBe(401);
  // A 401 and not a 400: the check in `onRequest` comes before anything parses the body.
  expect(await send('/sync', 'no JSON')).toBe(401);
  const open = await service.call('/auth/login', { account: 'A'.repeat(70_000) });
  expect(open.status).toBe(413);
  const { token } = await service.signIn('13800000001');
  expect(await send('/sync', large, token)).toBe(413);
  expect(await send('/me/avatar', large, token)).toBe(415);
});

const MB = 1024 * 1024;
/** A photo that is stuck on its way. */
async function begin({ token }: { token: string }, bytes = 50 * MB) {
  // Announces a size and never sends a byte of it, which is enough, since room is taken by the
  // announced size. Without the empty listener, the error from destroying the request would be
  // thrown.
  const photo = request(`${service.api}/me/avatar`, {
    method: 'POST',
    headers: {
      Authorization: `Bearer ${token}`,
      'X-Forwarded-For': '203.0.113.1',
      'Content-Type': 'application/json',
      'Content-Length': bytes,
      Expect: '100-continue',
    },
  }).on('error', () => {});
  // Node's server says `continue` just as it hands the request on, so by now its room is taken.
  await once(photo, 'continue');
  return photo;
}

test('photos that are stuck on their way keep out only their own family, and not for good', async () => {
  const mum = await service.signIn('13800000001');
  const neighbour = await service.signIn('13800000002');
  const other = await service.signIn('13800000003');
  const status = ({ token }: typeof mum, from?: string) =>
    send('/me/name-public', '{}', token, from);
  // Four times 50 MB is exactly MOST_OF_HOUSEHOLD, which still fits. Two more bytes, the `{}`,
  // don't.
  const stuck = [await begin(mum), await begin(mum), await begin(mum), await begin(mum)];
  expect([await status(mum), await status(neighbour)]).toEqual([503, 200]);
  // Somebody with many families keeps out only others at the same address.
  for (let n = 0; n < 4; n += 1) stuck.push(await begin(neighbour));
  // The two families now hold 400 MB, all of MOST_OF_ADDRESS, so a third one is kept out although
  // it holds nothing.
  expect([await status(other), await status(other, '203.0.113.2')]).toEqual([503, 200]);
  stuck.forEach((photo) => photo.destroy());
  // Room comes back only once the service notices the closed connections, so this asks until it
  // does.
  while ((await status(mum)) !== 200);
});

test('a large answer needs room as well', async () => {
  const mum = await service.signIn('13800000001');
  const stuck = [
    await begin(mum),
    await begin(mum),
    await begin(mum),
    await begin(mum, 50 * MB - 10_000),
  ];
  // 10,000 bytes are left. The two bytes of the request fit, but the answer to `/sync` doesn't;
  // the short answer below does.
  expect(await send('/sync', '{}', mum.token)).toBe(503);
  expect(await send('/me/name-public', '{}', mum.token)).toBe(200);
  stuck.forEach((photo) => photo.destroy());
  while ((await send('/sync', '{}', mum.token)) !== 200);
});

test('who asks for a hundred answers at once lets others be heard in between', async () => {
  const mum = await service.signIn('13800000001');
  const neighbour = await service.signIn('13800000002');
  const answered: string[] = [];
  const ask = async ({ token }: typeof mum) => {
    const headers = { authorization: `Bearer ${token}` };
    const { statusCode } = await service.inject({ url: '/api/me/contributions', headers });
    expect(statusCode).toBe(200);
    answered.push(token);
  };
  // The neighbour asks last of 101. Ten of mum's requests go ahead at once and her others wait for
  // turns, but the neighbour has none ahead and needn't wait.
  await Promise.all([...Array.from({ length: 100 }, () => mum), neighbour].map(ask));
  expect(answered.indexOf(neighbour.token)).toBeLessThan(20);
});

test('a connection may be a few requests ahead of its answers, not hundreds', async () => {
  const answersTo = async (requests: number) => {
    const socket = connect(Number(new URL(service.url).port), '127.0.0.1').on('error', () => {});
    let said = '';
    socket.on('data', (part) => (said += part));
    // The blank line that ends the headers is left out, so that the last request can add
    // `Connection: close`, without which the wait below might not end.
    const ask = 'GET /api/me HTTP/1.1\r\nHost: home\r\n';
    socket.write(`${ask}\r\n`.repeat(requests - 1) + `${ask}Connection: close\r\n\r\n`);
    await new Promise((closed) => socket.on('close', closed));
    return said.split('HTTP/1.1 401').length - 1;
  };
  expect(await answersTo(5)).toBe(5);
  expect(await answersTo(500)).toBeLessThan(500);
});

test('no proxy keeps what one parent is told, or refused, for others', async () => {
  const mum = await service.signIn('13800000001');
  const ask = async (token: string) => {
    const asking = { headers: { Authorization: `Bearer ${token}` } };
    const { status, headers } = await fetch(`${service.api}/me`, asking);
    return [status, headers.get('cache-control')];
  };
  expect(await ask(mum.token)).toEqual([200, 'no-store']);
  expect(await ask('former')).toEqual([401, 'no-store']);
});

test('a hundred accounts a day are opened from one address', async () => {
  const signUp = async (n: number, from: string) => {
    const phone = `139${String(n).padStart(8, '0')}`;
    const { body } = await service.call('/auth/sms/code', { phone });
    return send('/auth/sms/login', JSON.stringify({ phone, code: body.dev_code }), '', from);
  };
  const school = '203.0.113.7';
  for (let n = 0; n < 100; n += 1) expect(await signUp(n, school)).toBe(200);
  expect(await signUp(100, school)).toBe(429);
  // Whoever already has an account can still sign in.
  service.clock.now += 61_000;
  // Number 0 has had an account since the first round, and number 101 is new but comes from
  // another address.
  expect([await signUp(0, school), await signUp(101, '203.0.113.8')]).toEqual([200, 200]);
});

test('odd requests are refused, not stumbled over', async () => {
  const { token } = await service.signIn('13800000001');
  // 20,000 lists inside each other take only 40 KB, but can exhaust the stack of code that walks
  // them by recursion.
  const deep = `{"changes":${'['.repeat(20_000)}${']'.repeat(20_000)}}`;
  expect(await send('/sync', deep, token)).toBe(400);
  // A million empty lists are about 3 MB, so BODY_LIMIT doesn't stop them.
  const many = `{"changes":[[]${',[]'.repeat(1_000_000)}]}`;
  expect(await send('/sync', many, token)).toBe(400);
  // Nothing is left after the prefix, so `decode` reports a missing image before any check for a
  // JPEG.
  const empty = JSON.stringify({ image_base64: 'data:image/jpeg;base64,' });
  expect(await send('/me/avatar', empty, token)).toBe(400);
  expect((await fetch(`${service.url}//`)).status).toBe(200);
});

test('numbers and codes that nobody means stop neither the service nor a phone’s sync', async () => {
  const mum = await service.signIn('13800000001');
  const list = '/me/contributions';
  // Plain objects inherit `constructor`, so a lookup by this name can find a function where no
  // entry was meant.
  expect((await mum.get(`${list}?status=constructor`)).body.items).toEqual([]);
  expect((await mum.get(`${list}?limit=1.5`)).status).toBe(400);

  const { book_id } = (await mum.post('/books/scan', { isbn: '9787999999994' })).body;
  await mum.post(`/books/${book_id}/name-scanned`, { title: 'Our diary' });
  // 1e300 is valid JSON, but far beyond any 64-bit integer.
  const volumes = [1, 2].map((at) => ({ title: `Part ${at}`, no: 1e300 }));
  expect((await mum.post(`/books/${book_id}/volumes/confirm`, { volumes })).status).toBe(400);
  await mum.post(`/books/${book_id}/proposals`, { values: { pages: '1000000000000000000' } });
  service.clock.now += 600_000;

  const child = { id: 'mia', name: 'Mia', deleted: 0 };
  const goals = { id: 'goals', child_id: 'mia', focuses: ['constructor'], deleted: 0 };
  await mum.sync({ children: [child], goals: [goals] });
  expect((await mum.post('/plan', { child_id: 'mia' })).status).toBe(200);
});
