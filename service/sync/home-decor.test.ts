import { testService } from '../test-client';

let service: Awaited<ReturnType<typeof testService>>;

beforeEach(async () => void (service = await testService()));
afterEach(() => service.close());

test('a phone gets the themes once, and their pictures without signing in', async () => {
  const mum = await service.signIn('13800000001');
  const { home_decor } = await mum.sync();
  expect(await mum.sync({}, { decor_ver: home_decor.ver })).not.toHaveProperty('home_decor');

  const [{ id, layers }] = home_decor.themes;
  for (const { src } of layers) {
    expect((await fetch(service.api + src)).headers.get('content-type')).toBe('image/webp');
  }
  const tap = async (theme: string, layer: string) =>
    (await mum.post(`/home-decor/${theme}/tap`, { layer })).status;
  expect([await tap(id, layers[0].id), await tap(id, layers[0].id)]).toEqual([200, 200]);
  expect([await tap('gone', layers[0].id), await tap(id, 'gone')]).toEqual([404, 404]);
  const { db } = service.service;
  expect(db.all('SELECT theme, taps FROM decor_taps')).toEqual([{ theme: id, taps: 2 }]);
});
