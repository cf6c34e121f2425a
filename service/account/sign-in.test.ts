/*
 * Drives the sign-in routes of a test service and checks their answers, from texted and mailed
 * codes to passwords, sessions and limits on guessing. A new service is started before each test
 * and closed after it, so accounts and counts don't carry over. Tests that need a restart or a
 * service without `dev` start their own and close it themselves. Codes are read from `dev_code` in
 * the answers, and time is moved by adding milliseconds to `service.clock.now`, so order matters:
 * a request sees the time that was set before it.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { networkOf } from '../core/network-of';
import { testService } from '../test-client';

type Running = Awaited<ReturnType<typeof testService>>;
let service: Running;
// `void` drops the value of the assignment, so the hook hands nothing back to the test runner.
beforeEach(async () => void (service = await testService()));
afterEach(() => service.close());

const PHONE = '13800000009';
const askCode = async () =>
  (await service.call('/auth/sms/code', { phone: PHONE, purpose: 'login' })).body.dev_code;
const enter = async (code: string) =>
  (await service.call('/auth/sms/login', { phone: PHONE, code })).body;
/**
 * Gives a code that is sure to be wrong: '111111' for nearly every code, and '222222' if the right
 * one happens to be '111111'.
 */
const other = (code: string) => (code === '111111' ? '222222' : '111111');

test('a code can be guessed five times, ages in ten minutes and works once', async () => {
  const guessed = await askCode();
  for (let n = 0; n < 5; n++) expect((await enter(other(guessed))).code).toBe('code_wrong');
  // The right code comes as the sixth try. It is refused because the five wrong ones have used up
  // the tries, not because it doesn't match.
  expect((await enter(guessed)).code).toBe('code_too_many_attempts');

  service.clock.now += 61_000;
  const old = await askCode();
  // Eleven minutes are one more than a code lasts, so even the right one is refused.
  service.clock.now += 11 * 60_000;
  expect((await enter(old)).code).toBe('code_expired');

  const good = await askCode();
  // No account has this phone yet, so the sign-in creates one. That also spends the code, which
  // the next line relies on.
  expect((await enter(good)).is_new).toBe(true);
  expect((await enter(good)).code).toBe('code_used');
});

test('who asks again while a mail is late gets the same code, with the tries that are left', async () => {
  const code = await askCode();
  // Each round uses up one try and then asks again. The four rounds take 20 minutes, twice the
  // life of a code, so asking again has to prolong the code as well as return it. Otherwise the
  // fifth guess below would get `code_expired`.
  for (let n = 0; n < 4; n++) {
    expect((await enter(other(code))).code).toBe('code_wrong');
    service.clock.now += 5 * 60_000;
    expect(await askCode()).toBe(code);
  }
  expect((await enter(other(code))).code).toBe('code_wrong');
  // Four wrong tries in the loop and one after it make five. Had asking again reset the count,
  // this right code would be accepted.
  expect((await enter(code)).code).toBe('code_too_many_attempts');
  service.clock.now += 61_000;
  expect((await enter(await askCode())).is_new).toBe(true);
});

test('after a restart a code is asked for anew, at once', async () => {
  const data = join(mkdtempSync(join(tmpdir(), 'codes-')), 'data.db');
  const email = 'mum@example.com';
  const account = { email, password: 'Kpt70419' };
  // Both services open the same data file, one after the other, which is what a restart amounts
  // to. The first is closed before the second opens the file.
  const before = await testService({ data });
  const { dev_code: code } = (await before.call('/auth/register/code', { email })).body;
  await before.close();
  const after = await testService({ data });
  const late = await after.call('/auth/register', { ...account, code });
  // The code is the right one, but the restarted service doesn't know of it. The clock hasn't been
  // moved either, so the 200 below shows that no wait is left over from the first request.
  expect(late.body.code).toBe('code_not_requested');
  expect((await after.call('/auth/register/code', { email })).status).toBe(200);
  await after.close();
});

test('signs that are pasted along with an address aren’t part of the account', async () => {
  const data = join(mkdtempSync(join(tmpdir(), 'addresses-')), 'data.db');
  const email = 'mum@example.com';
  // An invisible sign stands in front of the address, and another one with a full stop behind it.
  const pasted = `\u202a${email}\u200b.`;
  const before = await testService({ data });
  // The code is asked for with the pasted form and used with the plain one. That works only
  // because `readEmail` brings both to the same form before the code is stored or checked.
  const code = (await before.call('/auth/register/code', { email: pasted })).body.dev_code;
  const account = { email, password: 'Kpt70419', code };
  expect((await before.call('/auth/register', account)).body.token).toBeTruthy();
  // Earlier versions stored the address as it was pasted.
  before.service.db.run('UPDATE users SET email = ? WHERE email = ?', pasted, email);
  await before.close();
  const after = await testService({ data });
  // Signing in looks for the plain form whichever one is typed, so both logins depend on the
  // stored address having been cleaned by now.
  for (const typed of [email, pasted]) {
    const login = { account: typed, password: account.password };
    expect((await after.call('/auth/login', login)).body.token).toBeTruthy();
  }
  await after.close();
});

test('an account is new until its phone has heard of it', async () => {
  // Signs in once more with a new code, and leaves the token unused unless the caller does
  // something with it.
  const again = async () => {
    service.clock.now += 61_000;
    return enter(await askCode());
  };
  expect((await again()).is_new).toBe(true);
  const heard = await again();
  expect(heard.is_new).toBe(true);
  // A session counts as used only if `last_seen_at` is greater than `created_at`. Without this
  // second the two could be equal, and the account would still be new.
  service.clock.now += 1000;
  await service.call('/me', undefined, heard.token, 'GET');
  expect((await again()).is_new).toBe(false);
});

test('an invite code that is no longer valid keeps nobody out of their own family', async () => {
  const { userId } = await service.signIn(PHONE);
  service.clock.now += 61_000;
  // The account exists already, so the route takes the branch for known users, where an unknown
  // invite code doesn't stop the sign-in. A sign-up with such a code is refused.
  const login = { phone: PHONE, code: await askCode(), invite_code: 'FORMER22' };
  const { body } = await service.call('/auth/sms/login', login);
  expect([body.code, body.user_id]).toEqual([undefined, userId]);
});

test('a renewed token works, and so does the earlier one until the new one is renewed', async () => {
  const { token } = await service.signIn(PHONE);
  const renew = async (with_: string) => (await service.call('/auth/renew', {}, with_)).body.token;
  const status = async (with_: string) =>
    (await service.call('/me', undefined, with_, 'GET')).status;

  // An app that is started twice renews its token twice, and keeps whichever answer comes last.
  const first = await renew(token);
  const second = await renew(token);
  // Renewing the same token twice leaves three that work: the original and both answers.
  expect(await Promise.all([token, first, second].map(status))).toEqual([200, 200, 200]);
  const next = await renew(second);
  // Renewing `second` shows that the app has kept that one. The original and `first` end, while
  // `second` itself still works beside `next`.
  expect(await Promise.all([token, first, second, next].map(status))).toEqual([401, 401, 200, 200]);

  // If the phone changes the family and renews its token at the same time, it may keep the token
  // from either answer.
  const { body: moved } = await service.call('/family/create', {}, next);
  // `next` is from before the family was created, so syncing with it is refused. It can still be
  // exchanged at `/auth/rescope` for a token that fits the new family.
  const behind = (await service.call('/sync', {}, next)).body;
  expect([behind.code, behind.detail]).toEqual(['session_moved', expect.stringContaining('再试')]);
  const { body: made } = await service.call('/auth/rescope', {}, next);
  const renewed = await renew(made.token);
  expect(await Promise.all([moved.token, made.token, renewed].map(status))).toEqual([
    200, 200, 200,
  ]);
  // Logging out revokes one session row. The three tokens end with it although another one was
  // used to log out, so they all belong to the same session.
  await service.call('/auth/logout', {}, next);
  expect(await Promise.all([moved.token, made.token, renewed].map(status))).toEqual([
    401, 401, 401,
  ]);
});

// Each row holds the rest of the title, the device name at sign-in, the name at renewal, and two
// statuses: that of linking an e-mail address, and that of renewing after the former device has
// signed out. [403, 200] means that the second device has a session of its own; [200, 401] means
// that both names are taken for one device.
test.each([
  ['an iPhone that is set up from another one stays', 'iPhone 13', 'iPhone19,1', [403, 200]],
  ['the same iPhone goes', 'iPhone 13', 'iPhone 13', [200, 401]],
  ['a browser that has changed its name goes', 'iPad', 'Macintosh', [200, 401]],
  ['an iPhone whose model the app has learned goes', 'iPhone19,1', 'iPhone 20', [200, 401]],
])('when somebody signs out, %s', async (_, former, present, expected) => {
  // If both names are the same, the later entry wins: 'iPhone 13' then sends version 1.1 from the
  // start.
  const versions = { [former]: '1.0', [present]: '1.1' };
  const ask = async (device: string, path: string, payload: object, token = '') => {
    const headers = {
      'x-device-name': encodeURIComponent(device),
      'x-app-version': versions[device],
      authorization: token,
    };
    const answer = await service.inject({ method: 'POST', url: `/api${path}`, headers, payload });
    // The token is returned with its 'Bearer ' prefix, ready for the header. `service.call` takes
    // it bare, hence the `slice(7)` further down.
    return { status: answer.statusCode, token: `Bearer ${answer.json().token}` };
  };
  // Signs in under the former name and renews under the present one, but returns the token from
  // before the renewal, as if the phone had never received the answer.
  const moveOn = async (phone: string) => {
    const { body } = await service.call('/auth/sms/code', { phone, purpose: 'login' });
    const { token } = await ask(former, '/auth/sms/login', { phone, code: body.dev_code });
    await ask(present, '/auth/renew', {}, token);
    return token;
  };
  // Somebody else has phones of the same models.
  await moveOn('13800000008');
  const token = await moveOn(PHONE);
  // The answer was lost, so the phone asks again.
  const own = (await ask(present, '/auth/renew', {}, token)).token;
  const { body } = await service.call('/auth/sessions', undefined, token.slice(7), 'GET');
  const listed = body.sessions.map(({ device }: { device: string }) => device);
  // A separate device is listed beside the former one, while a renamed device replaces its own
  // entry.
  expect(listed).toEqual(expected[0] === 403 ? [former, present] : [present]);
  expect(body.sessions.at(-1).app_version).toBe('1.1');
  // Another iPhone isn't taken for the one on which the user has just typed a code.
  const linking = await ask(present, '/auth/email/code', { email: 'mum@example.com' }, own);
  await ask(former, '/auth/logout', {}, token);
  const after = await ask(present, '/auth/renew', {}, own);
  expect([linking.status, after.status]).toEqual(expected);
});

test('once somebody lives there, others need an invitation to sign up', async () => {
  const released = await testService({ dev: false });
  const signUp = async (name: string, invite_code?: string) =>
    (
      await released.call('/auth/register', {
        email: `${name}@example.com`,
        password: 'Kpt70419',
        invite_code,
      })
    ).body;
  // The first account is closed again at once. `isLivedIn` ignores closed accounts, so mum can
  // still sign up without an invitation.
  const { token } = await signUp('gone');
  await released.call('/me/deactivate', {}, token);

  const mum = await signUp('mum');
  expect((await signUp('stranger')).code).toBe('registration_closed');
  expect((await signUp('stranger', 'GUESSED2')).code).toBe('invite_code_invalid');
  const { family } = (await released.call('/me', undefined, mum.token, 'GET')).body;
  expect(await signUp('dad', family.invite_code)).toMatchObject({
    family_id: mum.family_id,
    joined_family: true,
  });
  await released.close();
});

test('a password is locked after a row of wrong ones, even for who then knows it', async () => {
  const email = 'mum@example.com';
  const sent = await service.call('/auth/register/code', { email });
  const account = { email, password: 'Kpt70419', code: sent.body.dev_code };
  expect((await service.call('/auth/register', account)).status).toBe(200);

  const login = async (password: string, account = email) =>
    (await service.call('/auth/login', { account, password })).body;
  expect((await login('Kpt70419')).token).toBeTruthy();
  // The successful login above was taken back from the count, so all eight tries are left. Capital
  // letters don't start another count, since the account is put in lower case before it is
  // counted.
  for (let n = 0; n < 8; n++) {
    const account = n % 2 ? email : email.toUpperCase();
    expect((await login('guess', account)).code).toBe('login_wrong');
  }
  expect(await login('Kpt70419')).toMatchObject({ code: 'login_locked', params: { minutes: 15 } });

  service.clock.now += 16 * 60_000;
  const { token } = await login('Kpt70419');
  // The passwords are sent at once, so that none has been found wrong before the others come.
  const guesses = [...Array(20).fill('guess'), 'Kpt70419'];
  const entered = await Promise.all(guesses.map((password) => login(password)));
  expect(entered.map(({ code }) => code).slice(8)).toEqual(Array(13).fill('login_locked'));
  const confirmed = await Promise.all(
    guesses.map((password) => service.call('/auth/reauth', { password }, token)),
  );
  expect(confirmed.filter(({ status }) => status === 200)).toEqual([]);

  // The query pairs every user with every session, so one search covers the columns of both
  // tables.
  const kept = service.service.db.all('SELECT * FROM users, sessions');
  expect(JSON.stringify(kept)).not.toMatch(/Kpt70419/);
});

test('who signs in with the old password while a new one is set is signed out, too', async () => {
  const account = 'mum@example.com';
  const { dev_code: code } = (await service.call('/auth/register/code', { email: account })).body;
  const password = 'Kpt70419';
  await service.call('/auth/register', { email: account, password, code });
  const { dev_code: proof } = (await service.call('/auth/reset/code', { account })).body;
  const reset = { account, code: proof, new_password: 'Other123' };
  const login = () => service.call('/auth/login', { account, password });
  // Six logins with the old password surround the reset, which stays below the eight tries of an
  // account. A login that finishes before the reset has its session revoked by it; one that
  // finishes later finds that the stored password has changed. Only the token from the reset is
  // left.
  const answers = await Promise.all([
    login(),
    service.call('/auth/reset/confirm', reset),
    ...Array.from({ length: 5 }, login),
  ]);
  const tokens = answers.flatMap(({ body }) => body.token ?? []);
  const asked = tokens.map((token) => service.call('/me', undefined, token, 'GET'));
  expect((await Promise.all(asked)).filter(({ status }) => status === 200)).toHaveLength(1);
});

/**
 * The random account keeps the limit per account out of play, so that by default only the limit
 * per network is reached.
 */
const guessFrom = async (address: string, account = `${Math.random()}@example.com`) => {
  const answer = await service.inject({
    method: 'POST',
    url: '/api/auth/login',
    headers: { 'x-forwarded-for': address },
    payload: { account, password: 'guess' },
  });
  return answer.json().code;
};

test('behind a proxy, who guesses too often locks out nobody else', async () => {
  for (let n = 0; n < 40; n++) await guessFrom('203.0.113.9');
  // These eight would be enough to lock mum's account, but the network has used up its 40 tries
  // and is refused before the account is counted. The guess from another network therefore still
  // gets `login_wrong`.
  for (let n = 0; n < 8; n++) {
    expect(await guessFrom('203.0.113.9', 'mum@example.com')).toBe('login_ip_throttled');
  }
  expect(await guessFrom('203.0.113.10', 'mum@example.com')).toBe('login_wrong');
});

test('who tries a great many passwords at once lets only their own network wait', async () => {
  let answered = 0;
  const guesses = Array.from({ length: 30 }, async () => {
    await guessFrom('203.0.113.9');
    answered += 1;
  });
  // Once the first of the 30 guesses is answered, another network sends one. Fewer than ten may be
  // answered by the time it is done, so it can't have waited for the whole row.
  await guesses[0];
  await guessFrom('203.0.113.10');
  expect(answered).toBeLessThan(10);
  // Lets the remaining guesses finish before the service is closed.
  await Promise.all(guesses);
});

test('strangers who guess lock no account where it has been used', async () => {
  const email = 'mum@example.com';
  const { dev_code: code } = (await service.call('/auth/register/code', { email })).body;
  const password = 'Kpt70419';
  const { token } = (await service.call('/auth/register', { email, password, code })).body;
  // Since then, her phone has been used in another network.
  const headers = { authorization: `Bearer ${token}`, 'x-forwarded-for': '192.0.2.5' };
  await service.inject({ method: 'POST', url: '/api/auth/renew', headers });
  // Each guess comes from a different network, so only the count of the account itself reaches
  // eight.
  for (let n = 0; n < 8; n++) {
    expect(await guessFrom(`203.0.113.${n}`, email)).toBe('login_wrong');
    // Strangers can't lock the account at her home by adding that network to its name, either.
    await guessFrom(`203.0.113.${n}`, `${email}:${networkOf('127.0.0.1')}`);
  }
  expect(await guessFrom('203.0.113.9', email)).toBe('login_locked');
  // At home the attempts have a count of their own, which the guesses from elsewhere haven't
  // touched.
  expect((await service.call('/auth/login', { account: email, password })).status).toBe(200);
});

test('a sign-up that is sent again, and a code that nobody can send, are told what is wrong', async () => {
  const email = 'mum@example.com';
  const sent = await service.call('/auth/register/code', { email });
  const account = { email, password: 'Kpt70419', code: sent.body.dev_code };
  const again = async () => (await service.call('/auth/register', account)).body;
  expect((await again()).is_new).toBe(true);
  // The code has been spent by now, but `checkCode` is told that the address is taken. The answer
  // can thus name the real reason instead of a used code.
  expect((await again()).code).toBe('email_taken');

  const released = await testService({ dev: false });
  const reset = await released.call('/auth/reset/code', { account: email });
  await released.close();
  expect(reset.body.code).toBe('no_mail_server');
});

test('only who has the password or the code of a closed account learns that it is closed', async () => {
  const [email, password] = ['mum@example.com', 'Kpt70419'];
  const sent = await service.call('/auth/register/code', { email });
  const account = { email, password, code: sent.body.dev_code };
  const { token } = (await service.call('/auth/register', account)).body;
  await service.call('/me/deactivate', {}, token);

  const login = (password: string) => service.call('/auth/login', { account: email, password });
  const { dev_code: code } = (await service.call('/auth/reset/code', { account: email })).body;
  const reset = (code: string) =>
    service.call('/auth/reset/confirm', { account: email, code, new_password: password });
  const closed = 'account_deactivated';
  // A wrong password gets the same answer as it would for an open account. Only the right one
  // reveals that the account is closed, and the reset code below works likewise.
  expect((await login('guess')).body.code).toBe('login_wrong');
  expect((await login(password)).body.code).toBe(closed);
  expect((await reset(other(code))).body.code).toBe('code_wrong');
  expect((await reset(code)).body.code).toBe(closed);

  const { token: dads } = await service.signIn(PHONE);
  const ask = async (path: string, body: object) => (await service.call(path, body, dads)).body;
  const { dev_code: proof } = await ask('/auth/reauth/code', { channel: 'sms' });
  await ask('/auth/reauth', { channel: 'sms', code: proof });
  const { dev_code: bind } = await ask('/auth/email/code', { email });
  const linked = await ask('/auth/bind-email', { email, code: bind });
  // Dad has proved with the mailed code that he can read mum's mail, so he may learn that a closed
  // account still holds the address.
  expect(linked.code).toBe('email_held_by_deactivated');
});
