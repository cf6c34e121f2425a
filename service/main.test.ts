/*
 * Checks when the service may start, by what it prints, its exit code and what it leaves on disk.
 * Some tests run a script as a process of its own through `start`, others call `startService` or
 * `mayStart` directly. Tests that look at the disk use a new file each, so no start sees another
 * one's data.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { copyFileSync, existsSync, mkdtempSync, readdirSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';

import { peek } from './core/database';
import { mayStart, startService } from './start';

/**
 * Only the directory is created, not the file, so a test can tell whether a start has made it.
 */
const newFile = () => join(mkdtempSync(join(tmpdir(), 'start-')), 'books.db');

/** Starts the service as a family does, and ends it once it names its address or builds the app. */
async function start(settings: Record<string, string>, script = 'service/main.ts') {
  // In Windows, `set NODE_ENV=production && npm start` leaves this space behind the value.
  const usual = { NODE_OPTIONS: '', NODE_ENV: 'production ', PORT: '', DATA: ':memory:' };
  // Later spreads win: a test's settings replace the usual ones, and these replace whatever the
  // machine has set.
  const env = { ...process.env, ...usual, ...settings } as NodeJS.ProcessEnv;
  const service = spawn('node', ['--import', 'tsx', script], { env });
  let said = '';
  // The whole text so far is searched, since the words may arrive split over two chunks.
  const listen = (text: Buffer) => {
    said += text;
    if (/Wrenfold is at|Building/.test(said)) service.kill();
  };
  service.stdout.on('data', listen);
  service.stderr.on('data', listen);
  // Unlike `exit`, `close` waits until both outputs have ended, so `said` is complete.
  const [code] = await once(service, 'close');
  return { said, code };
}

test.each([
  ['OPEN_LIBRARY', 'openlibrary.org'],
  ['SIGN_UP', 'yes'],
  ['PORT', 'http'],
  ['HOST', '203.0.113.9'],
  ['DATA', '/dev/null/books.db'],
])('a start with a wrong %s ends with a line about it: %s', async (name, setting) => {
  // The named setting comes last, so that in the case of PORT it replaces the 0.
  const { said, code } = await start({ PORT: '0', [name]: setting });
  // The dot matches no line break, so the output must be exactly one line. A stack trace would
  // fail.
  expect(said).toMatch(new RegExp(`^.*${name}.*\n$`));
  expect(code).toBe(1);
});

test('where the port is taken, only the sample family gets another one', async () => {
  const former = createServer()
    .unref()
    .on('error', () => {
      // Another program has the port already, which is just as good for this test.
    });
  former.listen(4000, '127.0.0.1');
  const DATA = newFile();
  const { said, code } = await start({ DATA });
  expect(said).toMatch(/^Port 4000 .* may still be running.*\n$/);
  expect(code).toBe(1);
  // The port must be checked before the database is created.
  expect(existsSync(DATA)).toBe(false);
  expect((await start({ NODE_ENV: 'development' })).said).toMatch(
    /Wrenfold is at .*:(?!4000)\d+\n/,
  );
});

test.each([
  ['de_DE.UTF-8', 'Ben'],
  ['zh_TW.UTF-8', '豆包'],
])('on a machine that speaks %s the sample family has a child called %s', async (LC_ALL, name) => {
  const DATA = newFile();
  await start({ LC_ALL, DATA, PORT: '0', NODE_ENV: 'development' });
  // The quotation marks make the name match as a whole JSON string, not as part of a longer one.
  const child = `SELECT 1 FROM rows WHERE tab = 'children' AND data LIKE '%"${name}"%'`;
  expect(peek(DATA, child)).toBeDefined();
});

test('what a family has kept is opened to nobody by a start for the sample, which may have gone before', async () => {
  const data = newFile();
  const serve = async (dev: boolean) => (await startService({ data, dev, sample: dev })).close();
  await serve(true);
  await serve(true);
  // From this start on, the file counts as a family's own.
  await serve(false);
  await expect(serve(true)).rejects.toThrow('NODE_ENV=production');
  // The refused start hasn't changed the file, so the next one is refused, too.
  await expect(serve(true)).rejects.toThrow('NODE_ENV=production');
});

test('a start that is refused leaves the app of the running service alone, and its data', async () => {
  const data = newFile();
  const running = await startService({ data });
  const port = Number(new URL(running.url).port);
  // With port 0 the taken port can't be the reason for the refusal, only the data can.
  const settings = { DATA: data, PORT: '0', NODE_ENV: 'development' };
  const { said, code } = await start(settings, 'scripts/start.ts');
  expect(said).toContain('served with NODE_ENV=production');
  expect(said).not.toContain('Building');
  expect(code).toBe(1);
  await expect(mayStart({ data, port })).rejects.toThrow(`Port ${port} is taken`);
  await running.close();

  const backup = newFile();
  copyFileSync(data, backup);
  await expect(mayStart({ data: backup, dev: true })).rejects.toThrow('NODE_ENV=production');
  await mayStart({ data: backup });
  // Neither check may leave another file beside the backup, which is why it has a directory to
  // itself.
  expect(readdirSync(dirname(backup))).toEqual(['books.db']);
});
