/*
 * Runs the statement routes end to end against one test service filled with sample data: issuing,
 * looking up by token, links that end, signers, time zones, odd readings and refusals. The tests
 * share that service and its clock, and what one of them syncs or deletes isn't undone afterwards.
 * So a new test can't count on an untouched family, and the order of the tests can matter.
 */
import { idOf } from '../catalogue/books';
import { childId, SAMPLE_PHONE } from '../sample/cast';
import { Person, testService } from '../test-client';
import { STATEMENTS_SCHEMA } from './routes';

let service: Awaited<ReturnType<typeof testService>>;
beforeAll(async () => {
  service = await testService({ sample: true });
});
afterAll(() => service.close());

/**
 * The class name holds markup, which lets the first test check that the page escapes it. One
 * option is off while the others are on, so mixed-up options would show.
 */
const ASKED = {
  child_id: childId('guoguo'),
  date_from: '2026-01-01',
  date_to: '2026-03-01',
  layout: 'a4',
  class_name: '<b>Room 3</b>',
  options: { minutes: true, signer: false, signature: true },
};

test('a statement adds up, and whoever holds it can look it up', async () => {
  const mum = await service.signIn(SAMPLE_PHONE);
  const { status, body } = await mum.post('/statements', ASKED);
  expect(status).toBe(200);
  const { rows, books, totals, options, token } = body;
  expect(options).toEqual(ASKED.options);
  expect(totals.times).toBe(rows.length);
  expect(books.reduce((sum: number, { times }: { times: number }) => sum + times, 0)).toBe(
    rows.length,
  );
  const dates = rows.map(({ date }: { date: string }) => date);
  expect(dates).toEqual([...dates].sort().reverse());
  expect(dates.at(-1) >= ASKED.date_from && dates[0] <= ASKED.date_to).toBe(true);

  // A plain fetch sends no sign-in, just like somebody who has only the printed statement.
  const page = await fetch(`${service.api}/statements/${token}`);
  const html = await page.text();
  expect(html).toContain(body.serial);
  expect(html).toContain('&lt;b&gt;Room 3&lt;/b&gt;');
  const headers = { 'Accept-Language': 'en-GB,en;q=0.9' };
  const unknown = await fetch(`${service.api}/statements/${token}x`, { headers });
  expect(unknown.status).toBe(404);
  expect(await unknown.text()).toContain('There is no such reading log');
});

/**
 * Counts up, so that each sign-in of the cases below uses a new number.
 */
let phone = 13900000001;
const GONE = { id: 'mia', name: 'Mia', deleted: 1 };

test.each([
  [
    'with its family, also where an earlier version has deleted the account',
    async ({ userId }: Person) =>
      service.service.db.run('DELETE FROM members WHERE user_id = ?', userId),
  ],
  ['with its family', (gran: Person) => gran.post('/me/deactivate')],
  [
    'with the child’s profile, even once that is back',
    async (gran: Person) => {
      // Deletes the profile and then brings it back. The link has to stay dead after both.
      for (const deleted of [1, 0]) {
        await gran.sync({ children: [{ ...GONE, deleted, client_rev: 1e15 }] });
      }
    },
  ],
  [
    'with the child’s profile, also if an earlier version has made the statement',
    async (gran: Person) => {
      // Clears child_id and runs the schema script again, which fills it in by the child's name.
      // The deletion after that can end the link only if the right child was found.
      service.service.db.run('UPDATE statements SET child_id = NULL');
      service.service.db.script(STATEMENTS_SCHEMA);
      await gran.sync({ children: [GONE] });
    },
  ],
  [
    'with the child’s profile, also after two families were merged',
    async (gran: Person) => {
      // Both families have a Mia, under different ids. After the merge only 'mias' gets deleted,
      // yet the link of the statement made for 'mia' has to end with it.
      const mum = await service.signIn(String(phone++));
      await mum.sync({ children: [{ id: 'mias', name: 'Mia' }] });
      const familyOf = async (who: Person) => (await who.get('/me')).body.family;
      const { invite_code } = await familyOf(mum);
      await gran.post('/family/merge/request', { invite_code, primary_side: 'theirs' });
      await mum.post(`/family/merge/${(await familyOf(mum)).merge.id}/accept`);
      await mum.sync({ children: [{ ...GONE, id: 'mias' }] });
    },
  ],
])('the link of a statement ends %s', async (_, end) => {
  const gran = await service.signIn(String(phone++));
  const read = { child_id: 'mia', book_id: idOf('tooth'), read_at: '2026-02-01 19:00:00' };
  await gran.sync({
    children: [{ id: 'mia', name: 'Mia' }],
    reading_logs: [{ id: 'first', ...read }],
  });
  const { token } = (await gran.post('/statements', { ...ASKED, child_id: 'mia' })).body;
  const look = async () => (await fetch(`${service.api}/statements/${token}`)).status;
  // Without this look, a link that never worked would pass as well.
  expect(await look()).toBe(200);
  await end(gran);
  expect(await look()).toBe(404);
});

test('a statement names who has read with the child, and never a child', async () => {
  const mum = await service.signIn(SAMPLE_PHONE);
  const { child_id } = ASKED;
  await mum.post(`/family/children/${child_id}/consent`, { version: '2026-11-05' });
  const { code } = (await mum.post(`/family/children/${child_id}/pair`)).body;
  const { token, user_id } = (await service.call('/auth/child-pair', { code })).body;
  // The child's reading carries a typed name and is from late on the last day, so it falls into
  // the period but must come out with null instead of that name.
  const read = { id: 'own', child_id, book_id: idOf('tooth'), user_name: '果果' };
  const tablet = new Person(service.call, token, user_id);
  await tablet.sync({ reading_logs: [{ ...read, read_at: '2026-03-01 23:00:00' }] });
  const { rows } = (await mum.post('/statements', ASKED)).body;
  const signers = new Set(rows.map(({ signer }: { signer: string | null }) => signer));
  expect(signers).toEqual(new Set(['妈妈', '爸爸', '爷爷', null]));
});

test('a statement is of the day that it is where the phone is', async () => {
  const mum = await service.signIn(SAMPLE_PHONE);
  // 23:15 UTC on 2 March plus 480 minutes is 07:15 on 3 March. Date.UTC counts months from 0.
  service.clock.now = Date.UTC(2026, 2, 2, 23, 15);
  const { body } = await mum.post('/statements', { ...ASKED, zone: 8 * 60 });
  expect(body.created_at).toBe('2026-03-03 07:15');
});

test('an odd reading ends no statement', async () => {
  const mum = await service.signIn(SAMPLE_PHONE);
  const { body: before } = await mum.post('/statements', ASKED);
  const read = {
    child_id: ASKED.child_id,
    book_id: idOf('tooth'),
    created_at: '2026-02-20 20:00:00',
  };
  // The first two have no usable read_at and fall back to created_at, 20 February, so they count.
  // 'ten' isn't a number and adds no minutes, and the name 7 is ignored. So times grows by 3 and
  // minutes stays.
  const reading_logs = [
    { id: 'undated', ...read },
    { id: 'numbered', ...read, read_at: 5, duration_min: 'ten' },
    { id: 'unnamed', ...read, read_at: '2026-02-20 21:00:00', user_name: 7 },
  ];
  await mum.sync({ reading_logs });
  const { body } = await mum.post('/statements', ASKED);
  const { times, minutes } = before.totals;
  expect(body.totals).toMatchObject({ times: times + reading_logs.length, minutes });
});

// Each change is laid over ASKED, so the period from 2025-02-01 still ends on 2026-03-01 and its
// days differ by 393.
test.each([
  ['no such day', { date_from: '2026-02-30' }, 400],
  ['the end before the start', { date_to: '2025-12-31' }, 400],
  ['more than a year', { date_from: '2025-02-01' }, 400],
  ['no reading', { date_from: '2020-01-01', date_to: '2020-01-02' }, 400],
  ['another family’s child', { child_id: 'nobody' }, 404],
  ['a child whose profile was deleted', { child_id: childId('tuanzi') }, 404],
])('no statement for %s', async (_, change, status) => {
  const dad = await service.signIn('13800000002');
  await dad.sync({ children: [{ id: childId('tuanzi'), name: '团子', deleted: 1 }] });
  expect((await dad.post('/statements', { ...ASKED, ...change })).status).toBe(status);
});
