import { testService } from '../test-client';

type Running = Awaited<ReturnType<typeof testService>>;
let service: Running;
beforeAll(async () => void (service = await testService({ webRoot: 'public' })));
afterAll(() => service.close());

const send = async (path: string, body: string, token = '') => {
  const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
  return (await fetch(service.api + path, { method: 'POST', headers, body })).status;
};

test('nothing is read from strangers, and much only where pictures are taken', async () => {
  const large = JSON.stringify({ image_base64: 'A'.repeat(5_000_000) });
  expect(await send('/me/avatar', large)).toBe(401);
  expect(await send('/sync', 'no JSON')).toBe(401);
  const { token } = await service.signIn('13800000001');
  expect(await send('/sync', large, token)).toBe(413);
  expect(await send('/me/avatar', large, token)).toBe(415);
});

test('odd requests are refused, not stumbled over', async () => {
  const { token } = await service.signIn('13800000001');
  const deep = `{"changes":${'['.repeat(20_000)}${']'.repeat(20_000)}}`;
  expect(await send('/sync', deep, token)).toBe(400);
  const empty = JSON.stringify({ image_base64: 'data:image/jpeg;base64,' });
  expect(await send('/me/avatar', empty, token)).toBe(400);
  expect((await fetch(`${service.url}//`)).status).toBe(200);
});
