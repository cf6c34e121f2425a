/*
 * Runs a real test service, made anew before each test. A sync brings the themes only while the
 * phone lacks their version, the pictures load without a token, and taps add up in the database.
 * The second test compares two differently configured services, to see that the moon has either no
 * link or one to a stored list.
 */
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
  // Both taps fall on the same theme, layer and day, so they share one row that ends at 2. The two
  // refused taps below add no row.
  expect([await tap(id, layers[0].id), await tap(id, layers[0].id)]).toEqual([200, 200]);
  expect([await tap('gone', layers[0].id), await tap(id, 'gone')]).toEqual([404, 404]);
  const { db } = service.service;
  expect(db.all('SELECT theme, taps FROM decor_taps')).toEqual([{ theme: id, taps: 2 }]);
});

test('the moon only leads to a list that is there', async () => {
  // `afterEach` closes only the shared service, so this one has to be closed here.
  const own = await testService({ dev: false });
  const account = { email: 'mum@example.org', password: 'Kpt70419' };
  const { token } = (await own.call('/auth/register', account)).body;
  const atHome = (await own.call('/sync', { changes: {} }, token)).body;
  await own.close();
  const triedOut = await (await service.signIn('13800000001')).sync();
  const behindMoon = [atHome, triedOut].map(
    ({ home_decor }) => home_decor.themes[0].layers[0].href,
  );
  const { db } = service.service;
  const lists = db.all<{ id: string }>("SELECT id FROM rows WHERE tab = 'book_lists'");
  expect(behindMoon).toEqual([undefined, expect.stringMatching(/^app:list/)]);
  expect(lists.map(({ id }) => `app:list/${id}`)).toContain(behindMoon[1]);
});
