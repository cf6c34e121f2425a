import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { type AddressInfo } from 'node:net';

import { read, utils } from '@e965/xlsx';
import { SMTPServer, type SMTPServerOptions } from 'smtp-server';

import { testService } from '../test-client';
import { mailServer } from './mail';

const MUM = 'mum@example.com';
const PASSWORD = 'Kpt70419';

type Letter = { to: string; text: string };
/** What the server does with the next recipient. */
type Mood = 'takes' | 'refuses' | 'is silent' | 'takes, and is silent';

const open: (() => Promise<unknown>)[] = [];
afterEach(async () => {
  jest.restoreAllMocks();
  for (const close of open.splice(0)) await close();
});

async function listen(options: SMTPServerOptions): Promise<number> {
  const server = new SMTPServer({ disabledCommands: ['STARTTLS'], closeTimeout: 1, ...options });
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready));
  open.push(() => new Promise<void>((closed) => server.close(closed)));
  return (server.server.address() as AddressInfo).port;
}

/** The service as a family runs it, beside a mail server. */
async function serviceWithMail() {
  const letters: Letter[] = [];
  const mail = { mood: 'takes' as Mood };
  const port = await listen({
    authOptional: true,
    onRcptTo(_, __, answer) {
      if (mail.mood.startsWith('takes')) answer();
      if (mail.mood === 'refuses') answer(new Error('No such person'));
    },
    onData(stream, { envelope }, taken) {
      const parts: Buffer[] = [];
      stream.on('data', (part) => parts.push(part));
      stream.on('end', () => {
        const text = Buffer.concat(parts).toString();
        letters.push({ to: envelope.rcptTo.map(({ address }) => address).join(), text });
        if (mail.mood === 'takes') taken();
      });
    },
  });
  const account = mailServer(`smtp://127.0.0.1:${port}?from=me+books@home.example`);
  const service = await testService({ dev: false, mail: account });
  open.unshift(() => service.close());
  const ask = async (path: string, payload: object, { token = '', from = '203.0.113.9' } = {}) => {
    const headers = {
      'x-ui-lang': 'en',
      'x-forwarded-for': from,
      ...(token && { authorization: `Bearer ${token}` }),
    };
    const answer = await service.inject({ method: 'POST', url: `/api${path}`, headers, payload });
    return answer.json();
  };
  const code = () => /^Subject: .* (\d{6})\r$/m.exec(letters.at(-1)!.text)![1];
  const signUp = async () => {
    await ask('/auth/register/code', { email: MUM });
    return ask('/auth/register', { email: MUM, password: PASSWORD, code: code() });
  };
  return { ...service, mail, letters, ask, code, signUp };
}

test('who signs up or has forgotten the password gets a code by e-mail, and the shelf as a table', async () => {
  const { ask, call, code, letters } = await serviceWithMail();
  const { body: config } = await call('/auth/config', undefined, undefined, 'GET');
  expect(config).toMatchObject({ register_verify: true, email_reset_enabled: true });
  const sent = await ask('/auth/register/code', { email: MUM });
  expect(sent).toEqual({ resend_after: 60 });
  const account = { email: MUM, password: PASSWORD };
  const reset = () =>
    ask('/auth/reset/confirm', { account: MUM, code: code(), new_password: 'Other123' });
  expect((await ask('/auth/register', account)).code).toBe('code_required');
  expect((await reset()).code).toBe('code_not_requested');
  expect((await ask('/auth/register', { ...account, code: code() })).is_new).toBe(true);

  await ask('/auth/reset/code', { account: MUM });
  const { token } = await reset();
  expect((await reset()).code).toBe('code_used');
  await ask('/auth/reauth/code', { channel: 'email' }, { token });
  expect(await ask('/auth/reauth', { channel: 'email', code: code() }, { token })).toEqual({});

  const title = '阿墩不想搬家';
  const { book } = await ask('/books/adopt', { title }, { token });
  await ask(`/books/${book.id}/shelf`, {}, { token });
  await ask('/export/shelf', { email: 'gran@example.com' }, { token });
  expect(letters.map(({ to }) => to)).toEqual([MUM, MUM, MUM, 'gran@example.com']);
  const [, table] = /filename=\S+\.xlsx[\s\S]*?\r\n\r\n([\w+/=\r\n]+)/.exec(letters[3]!.text)!;
  const { Sheets } = read(Buffer.from(table, 'base64'));
  expect(utils.sheet_to_csv(Object.values(Sheets)[0])).toContain(title);
});

test('a mail server that is silent or refuses costs nothing, and an earlier code still works', async () => {
  const { ask, call, clock, code, mail, signUp } = await serviceWithMail();
  const logged = jest.spyOn(console, 'error').mockImplementation();
  const wait = AbortSignal.timeout;
  const waits = jest.spyOn(AbortSignal, 'timeout');
  const { token } = await signUp();
  const askCode = () => ask('/auth/reset/code', { account: MUM });
  await askCode();
  const reset = { account: MUM, code: code(), new_password: 'Other123' };
  clock.now += 61_000;

  waits.mockImplementation((ms) => wait(ms / 400));
  mail.mood = 'is silent';
  for (let n = 0; n < 30; n++) expect((await askCode()).code).toBe('export_send_failed');
  const exported = () => ask('/export/shelf', { email: MUM }, { token });
  expect((await exported()).code).toBe('export_send_failed');
  expect(Math.max(...waits.mock.calls.flat())).toBeLessThanOrEqual(20_000);
  waits.mockRestore();
  mail.mood = 'refuses';
  expect((await askCode()).code).toBe('email_invalid');
  expect((await exported()).code).toBe('email_invalid');
  expect((await call('/export/shelf', undefined, token, 'GET')).body.remaining).toBe(2);
  expect(JSON.stringify(logged.mock.calls)).not.toMatch(MUM);

  expect((await ask('/auth/reset/confirm', reset)).token).toBeTruthy();
  mail.mood = 'takes';
  expect(await askCode()).toEqual({ resend_after: 60 });
});

test('a mail that arrives although its server was too slow brings a valid code, as does the next one', async () => {
  const { ask, code, mail } = await serviceWithMail();
  jest.spyOn(console, 'error').mockImplementation();
  const wait = AbortSignal.timeout;
  jest.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => wait(ms / 40));
  mail.mood = 'takes, and is silent';
  const askCode = () => ask('/auth/register/code', { email: MUM });
  expect((await askCode()).code).toBe('export_send_failed');
  const late = code();
  mail.mood = 'takes';
  expect(await askCode()).toEqual({ resend_after: 60 });
  expect(code()).toBe(late);
  expect((await askCode()).code).toBe('code_resend_wait');
  const account = { email: MUM, password: PASSWORD, code: late };
  expect((await ask('/auth/register', account)).is_new).toBe(true);
});

test('while no mail gets through, strangers have five guesses; then the owner gets in', async () => {
  const { ask, code, mail, signUp } = await serviceWithMail();
  jest.spyOn(console, 'error').mockImplementation();
  await signUp();
  const away = { from: '198.51.100.7' };
  const askCode = () => ask('/auth/reset/code', { account: MUM }, away);
  const enter = (code: string) =>
    ask('/auth/reset/confirm', { account: MUM, code, new_password: 'Other123' }, away);
  mail.mood = 'refuses';
  const answers: string[] = [];
  for (let n = 0; n < 3; n++) {
    await askCode();
    const guesses = await Promise.all(Array.from({ length: 6 }, () => enter('guess')));
    answers.push(...guesses.map((answer) => answer.code));
  }
  expect(answers.filter((answer) => answer !== 'code_too_many_attempts')).toHaveLength(5);
  mail.mood = 'takes';
  await askCode();
  expect((await enter(code())).token).toBeTruthy();
});

test('strangers learn of no account, and flood nobody', async () => {
  const { ask, clock, letters, signUp } = await serviceWithMail();
  await signUp();
  clock.now += 61_000;
  // Everything that a stranger can ask about an e-mail address, to find out whether it
  // has an account.
  const asked = async (email: string) => [
    await ask('/auth/register', { email, password: PASSWORD, code: '000000' }),
    await ask('/auth/register/code', { email }),
    await ask('/auth/register', { email, password: PASSWORD, code: '000000' }),
    await ask('/auth/reset/code', { account: email }),
    await ask('/auth/reset/confirm', { account: email, code: '0', new_password: PASSWORD }),
    await ask('/auth/login', { account: email, password: PASSWORD + 1 }),
  ];
  clock.now += 600_000;
  expect(await asked(MUM)).toEqual(await asked('nobody@example.com'));

  for (const email of ['a,mum@example.com', 'a<mum@example.com>', 'mum.@example.com']) {
    expect((await ask('/auth/register/code', { email })).code).toBe('email_invalid');
  }
  const before = letters.length;
  for (let n = 0; n < 35; n++) {
    clock.now += 61_000;
    const email = `dad+${n % 2}@example.com`;
    await ask('/auth/register/code', { email }, { from: `198.51.100.${n}` });
  }
  expect(letters.length - before).toBe(20);
  const answers = await Promise.all(
    Array.from({ length: 210 }, (_, n) =>
      ask('/auth/register/code', { email: `${n}@example.com` }),
    ),
  );
  expect(answers.filter(({ code }) => code === 'code_daily_limit').length).toBeGreaterThan(9);
});

test('strangers from many networks leave a parent what she needs for a new password', async () => {
  const { ask, clock, code, letters, signUp } = await serviceWithMail();
  const { token } = await signUp();
  const home = { from: '2001:db8:1::1' };
  await ask('/auth/renew', {}, { token, ...home });
  const askCode = (n: number) => {
    const account = n < 40 ? `mum+${n}@example.com` : `${n}@example.com`;
    return ask('/auth/reset/code', { account }, { from: `2001:db8:2:${n}::1` });
  };
  await Promise.all(Array.from({ length: 330 }, (_, n) => askCode(n)));
  expect(letters.filter(({ to }) => to.startsWith('mum')).length).toBe(20);
  expect(letters.length).toBe(300);

  clock.now += 61_000;
  await ask('/auth/reset/code', { account: MUM }, { from: '2001:db8:1::2' });
  const reset = { account: MUM, code: code(), new_password: 'Other123' };
  for (let n = 0; n < 6; n++) await ask('/auth/reset/confirm', { ...reset, code: 'guess' });
  expect((await ask('/auth/reset/confirm', reset, home)).token).toBeTruthy();
});

test('a password travels encrypted only, and is never shown', async () => {
  const passwords: unknown[] = [];
  const options: SMTPServerOptions = {
    allowInsecureAuth: true,
    onAuth({ password }, _, answer) {
      passwords.push(password);
      answer(null, { user: 'me' });
    },
  };
  const accountAt = (port: number) => mailServer(`smtp://me@home.example:secret@127.0.0.1:${port}`);
  await expect(accountAt(await listen(options)).verify()).rejects.toThrow('STARTTLS');
  expect(passwords).toEqual([]);
  // The test server's certificate is self-signed, as on a machine where nobody has
  // installed another one.
  await accountAt(await listen({ ...options, disabledCommands: [] })).verify();
  expect(passwords).toEqual(['secret']);

  for (const address of [
    'me@home.example:secret@mail.example',
    'https://me@home.example:secret@mail.example',
    'smtps://me:secret@mail.example',
    'smtps://me@home.example:1/secret@mail.example',
    'smtps://me@home.example:1?secret@mail.example',
    'smtps://me@home.example:secret%@mail.example',
    'smtps://me@home.example:secret@mail.example?form=books@home.example',
  ]) {
    const read = () => mailServer(address);
    expect(read).toThrow('MAIL_SERVER');
    expect(read).not.toThrow('secret');
  }
});

test('a silent mail server keeps nobody from ending the service', async () => {
  let connected = () => {};
  const isAsked = new Promise<void>((resolve) => (connected = resolve));
  const port = await listen({ onConnect: () => connected() });
  const service = spawn('node', ['--import', 'tsx', 'service/main.ts'], {
    env: {
      ...process.env,
      NODE_OPTIONS: '',
      NODE_ENV: 'production',
      PORT: '0',
      DATA: ':memory:',
      MAIL_SERVER: `smtp://127.0.0.1:${port}?from=books@home.example`,
    },
  });
  await isAsked;
  const endedAt = Date.now();
  service.kill('SIGINT');
  await once(service, 'exit');
  expect(Date.now() - endedAt).toBeLessThan(10_000);
});
