/*
 * Tests families through the service's own routes: their names, the devices of children, invite
 * codes, and how membership ends. Before a test, a service is started and two people sign in, each
 * with a family of their own. The tests then act as one or the other and check the answers. Those
 * about children's devices go through askCode, which prepares a child and fetches a code, and
 * pair, which redeems it as the device would.
 */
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

/**
 * Gives undefined when the person's session no longer holds, as after closing the account.
 */
const familyOf = async (who: Person) => (await who.get('/me')).body.family;

test('a family that nobody has named is called after its owner’s first nickname', async () => {
  await gran.post('/family/name', { name: '外婆家' });
  // The second nickname must change nothing: by then mum's family no longer has the default name
  // that nicknames replace, and gran's had lost it before the first.
  for (const name of ['小林', '大林']) {
    for (const who of [mum, gran]) await who.post('/me/display-name', { name });
  }
  expect((await familyOf(mum)).name).toBe('小林的家');
  expect((await familyOf(gran)).name).toBe('外婆家');
});

const ours = { id: randomUUID(), name: '果果', deleted: 0 };
/** The code that a parent gets on their phone, to be typed on the child's own device. */
const askCode = async (): Promise<string> => {
  // The order counts: a code is refused for a child the service doesn't know, and then for one
  // without consent to the current version.
  await mum.sync({ children: [ours] });
  await mum.post(`/family/children/${ours.id}/consent`, { version: '2026-11-05' });
  return (await mum.post(`/family/children/${ours.id}/pair`)).body.code;
};
/**
 * Sent without a token, since the device has no account yet. Only the body is returned, so code in
 * it is the reason of a refusal.
 */
const pair = async (code: string) => (await service.call('/auth/child-pair', { code })).body;

test.each<[string, () => Promise<unknown>, string]>([
  [
    'the child’s profile',
    () => mum.sync({ children: [{ ...ours, deleted: 1 }] }),
    'child_profile_deleted',
  ],
  [
    'the child’s profile, even once that is back',
    async () => {
      // Deleting and restoring must leave the device shut out. The reason changes, though: the
      // profile is there again, but the session stays revoked.
      for (const deleted of [1, 0]) {
        await mum.sync({ children: [{ ...ours, deleted, client_rev: 1e15 }] });
      }
    },
    'device_revoked',
  ],
  ['its family', () => mum.post('/me/deactivate'), 'device_revoked'],
])('a child’s device ends with %s', async (_, end, code) => {
  // The same token is tried before and after the end, so the 401 can only come from what happened
  // in between.
  const { token } = await pair(await askCode());
  const ask = () => service.call('/auth/rescope', {}, token);
  const hasDevice = async () => (await familyOf(mum))?.child_accounts[0].has_device;
  expect((await ask()).status).toBe(200);
  expect(await hasDevice()).toBe(true);
  await end();
  // False while the family is still there, undefined once mum's account is closed and no family
  // comes back.
  expect(await hasDevice()).toBeFalsy();
  expect(await ask()).toMatchObject({ status: 401, body: { code } });
});

test('a code lets one device of a child in, and nobody who tries many', async () => {
  await mum.sync({ children: [ours] });
  // This consent was given to an earlier text, so it doesn't count.
  await mum.post(`/family/children/${ours.id}/consent`, { version: '2025-01-01' });
  const refused = { status: 409, body: { code: 'consent_required' } };
  expect(await mum.post(`/family/children/${ours.id}/pair`)).toMatchObject(refused);
  const code = await askCode();
  expect((await pair(code)).child_id).toBe(ours.id);
  // The code was used up by the first device, so these ten tries are wrong guesses. The eleventh
  // is refused even with a fresh, correct code, because the guesses are counted before the code is
  // looked up.
  for (let n = 0; n < 10; n++) expect((await pair(code)).code).toBe('code_wrong');
  expect((await pair(await askCode())).code).toBe('code_too_many_attempts');
});

test('two families never get the same code for a child’s device', async () => {
  // Mum's code is drawn from the first 1. Gran's draws the second 1, finds that code taken, and
  // draws again with the 2.
  const drawn = [1, 1, 2];
  const codes = [];
  for (const who of [mum, gran]) {
    // Both families use the same child id. The name is the parent's user id, so that the answer to
    // pairing shows whose child was found.
    await who.sync({ children: [{ id: 'mia', name: who.userId, deleted: 0 }] });
    await who.post('/family/children/mia/consent', { version: '2026-11-05' });
    const draw = jest.spyOn(service.service, 'random');
    draw.mockImplementation((size) => new Uint8Array(size).fill(drawn.shift()!));
    codes.push((await who.post('/family/children/mia/pair')).body.code);
    // The list holds just enough for the two codes, so what follows needs real random bytes again.
    draw.mockRestore();
  }
  for (const [at, { userId }] of [mum, gran].entries()) {
    expect((await pair(codes[at]!)).child_name).toBe(userId);
  }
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
  // Repeating the same relation passes, but changing it is refused.
  expect((await gran.post('/family/relation', { relation: '妈妈' })).status).toBe(403);
  await twice(mum, `/family/members/${gran.userId}/approve`);
  await twice(mum, '/family/transfer-owner', { member_id: gran.userId });
  // Mum is no longer the owner, so she can't take the family back, though repeating her own
  // transfer was accepted.
  expect((await mum.post('/family/transfer-owner', { member_id: mum.userId })).status).toBe(403);
});

test('neither of two parents ends the family for the other', async () => {
  await gran.scope('/family/join', { invite_code: (await familyOf(mum)).invite_code });
  await mum.post(`/family/members/${gran.userId}/approve`);
  // The owner can't go while another grown-up is in the family. Gran doesn't own it, so she can.
  expect((await mum.post('/me/deactivate')).body.code).toBe('owner_stays');
  expect((await gran.post('/me/deactivate')).status).toBe(200);
  expect((await familyOf(mum)).members).toMatchObject([{ id: mum.userId }]);
});

test.each(['/family/leave', '/me/deactivate'])(
  'an invite code lets nobody back in after %s, unless they were only waiting',
  async (way) => {
    const { invite_code } = await familyOf(mum);
    const join = () => gran.scope('/family/join', { invite_code });
    await join();
    // Gran is still waiting here, so her leaving must not change the code: the next join uses it
    // again.
    await gran.scope('/family/leave');
    await join();
    await mum.post(`/family/members/${gran.userId}/approve`);
    await gran.scope(way);
    // Somebody new tries the code, so the refusal can't stem from gran's earlier membership.
    const again = await service.signIn('13800000003');
    expect((await again.post('/family/join', { invite_code })).body.code).toBe(
      'invite_code_invalid',
    );
  },
);

test('a family that nobody is left in takes up nobody, and merges with none', async () => {
  const { invite_code } = await familyOf(mum);
  const { invite_code: grans } = await familyOf(gran);
  await mum.post('/family/merge/request', { invite_code: grans, primary_side: 'mine' });
  const { merge } = await familyOf(gran);
  // Mum is alone in her family, so this closes it. That takes away the owner whom the invite code
  // needs, and cancels the open request.
  expect((await mum.post('/me/deactivate')).status).toBe(200);

  expect((await gran.post('/family/join', { invite_code })).body.code).toBe('invite_code_invalid');
  expect((await gran.post(`/family/merge/${merge.id}/accept`)).status).toBe(404);
  expect((await familyOf(gran)).merge).toBeNull();
});
