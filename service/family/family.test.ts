import { randomUUID } from 'node:crypto';

import { type Person, testService } from '../test-client';

type Running = Awaited<ReturnType<typeof testService>>;
let service: Running;
let mum: Person;
let gran: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
  gran = await service.signIn('13800000002');
});
afterEach(() => service.close());

const familyOf = async (who: Person) => (await who.get('/me')).body.family;

const child = (name: string, more = {}) => ({ id: randomUUID(), name, deleted: 0, ...more });
const ofChild = (child_id: string, more = {}) => ({
  id: randomUUID(),
  child_id,
  deleted: 0,
  client_rev: 0,
  ...more,
});
const reading = { book_id: randomUUID(), read_at: '2026-03-01T19:00:00', duration_min: 10 };

test('two families become one, with one profile for a child that both know', async () => {
  const [ours, theirs, other] = [
    child('果果'),
    child('果果 ', { birthday: '2021-05-01' }),
    child('团子'),
  ];
  await mum.sync({
    children: [ours],
    goals: [ofChild(ours.id, { times_per_week: 3 })],
    reading_logs: [ofChild(ours.id, reading)],
  });
  await gran.sync({
    children: [theirs, other],
    goals: [ofChild(theirs.id, { times_per_week: 5 }), ofChild(other.id, { times_per_week: 5 })],
    reading_logs: [ofChild(theirs.id, reading), ofChild(other.id, reading)],
  });

  const { invite_code } = await familyOf(mum);
  await gran.post('/family/merge/request', { invite_code, primary_side: 'theirs' });
  const { merge } = await familyOf(mum);
  // The answer to the first may have been lost.
  for (let times = 0; times < 2; times++) {
    expect((await mum.post(`/family/merge/${merge.id}/accept`)).status).toBe(200);
  }
  const { members } = await familyOf(mum);
  expect(members.map(({ role }: { role: string }) => role)).toEqual(['owner', 'admin']);

  expect((await gran.scope('/auth/rescope')).gone.reason).toBe('merged');
  // Her phone had yet to send it.
  await gran.sync({ reading_logs: [ofChild(theirs.id, { ...reading, duration_min: 20 })] });
  await gran.scope('/auth/rescope');
  const { changes } = await gran.sync();
  expect(changes.children).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ id: ours.id, name: '果果', birthday: '2021-05-01' }),
      expect.objectContaining({ id: other.id }),
    ]),
  );
  const children = (rows: { child_id: string }[]) => rows.map((row) => row.child_id).sort();
  expect(changes.children).toHaveLength(2);
  expect(children(changes.goals)).toEqual([ours.id, other.id].sort());
  expect(children(changes.reading_logs)).toEqual([ours.id, ours.id, ours.id, other.id].sort());
});

test('who knows another family’s child can’t take it over by a merge of their own', async () => {
  const ours = child('果果');
  await mum.sync({ children: [ours] });
  const stranger = await service.signIn('13800000003');
  await stranger.sync({ children: [child('果果')] });
  await gran.sync({ children: [ours] });
  const { invite_code } = await familyOf(stranger);
  await gran.post('/family/merge/request', { invite_code, primary_side: 'theirs' });
  const { merge } = await familyOf(stranger);
  await stranger.post(`/family/merge/${merge.id}/accept`);

  await mum.sync({ children: [{ ...ours, name: '小果' }], goals: [ofChild(ours.id)] });
  const newPhone = await service.signIn('13800000001');
  const { children, goals } = (await newPhone.sync()).changes;
  expect(children).toMatchObject([{ id: ours.id, name: '小果' }]);
  expect(goals).toMatchObject([{ child_id: ours.id }]);
});

test('a child’s device ends with the child’s profile', async () => {
  const ours = child('果果');
  await mum.sync({ children: [ours] });
  await mum.post(`/family/children/${ours.id}/consent`, { version: '2026-11-05' });
  const { body } = await mum.post(`/family/children/${ours.id}/pair`);
  const { token } = (await service.call('/auth/child-pair', { code: body.code })).body;
  const ask = () => service.call('/sync', { since: 0 }, token);
  expect((await ask()).status).toBe(200);
  await mum.sync({ children: [{ ...ours, deleted: 1 }] });
  expect(await ask()).toMatchObject({ status: 401, body: { code: 'child_profile_deleted' } });
});

test('what is asked for once more, after a lost answer, is no fault', async () => {
  const { invite_code } = await familyOf(mum);
  await gran.post('/family/join', { invite_code });
  expect((await gran.scope('/auth/rescope')).joined_family).toBe(true);
  const twice = async (who: Person, path: string, body = {}) => {
    const answers = [await who.post(path, body), await who.post(path, body)];
    expect(answers.map(({ status }) => status)).toEqual([200, 200]);
  };
  await twice(gran, '/family/relation', { relation: '外婆' });
  expect((await gran.post('/family/relation', { relation: '妈妈' })).status).toBe(403);
  await twice(mum, `/family/members/${gran.userId}/approve`);
  await twice(mum, '/family/transfer-owner', { member_id: gran.userId });
  expect((await mum.post('/family/transfer-owner', { member_id: mum.userId })).status).toBe(403);
});
