import assert from 'node:assert/strict';
import {
  cpSync,
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';

import { type Page } from 'playwright-core';

import { strings } from '@/strings';

import { WEB_ROOT } from '../../scripts/build';
import { isBuiltFrom, noteBuilt } from '../../scripts/built';
import { type RunningService, startService } from '../../service/start';
import { button, getIn, openPage } from './enter';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');
const ABOUT = t.settingsPage.aboutQuarloRow;
const ABOUT_LATER = 'What is new';

/** The page with a script that a tunnel has added, and that an ad blocker keeps from loading. */
const withAdded = (page: string) =>
  page.replace('</body>', '<script src="http://127.0.0.1:9/counter.js"></script>$&');

/**
 * Another build of the app: its files have other names, and a button has another text. The service
 * sends its page with an added script; returns the page without that.
 */
function buildUpdate(folder: string): string {
  // The compressed copies would bring the former texts.
  cpSync(WEB_ROOT, folder, { recursive: true, filter: (file) => !file.endsWith('.br') });
  const later = (text: string) =>
    text.replace(/-[0-9a-f]{32}(?=\.js)/g, '$&-later').replaceAll(ABOUT, ABOUT_LATER);
  const code = `${folder}/_expo/static/js/web`;
  for (const path of [
    `${folder}/index.html`,
    ...readdirSync(code).map((name) => join(code, name)),
  ]) {
    const text = readFileSync(path, 'utf8');
    rmSync(path);
    writeFileSync(later(path), later(text));
  }
  noteBuilt(folder, 'later');
  const page = readFileSync(`${folder}/index.html`, 'utf8');
  writeFileSync(`${folder}/index.html`, withAdded(page));
  return page;
}

/** Waits until the browser has stored all files of the app's newest build, and no others. */
const untilKept = (page: Page) =>
  page.evaluate(async () => {
    const { files } = await (await fetch('/files.json')).json();
    const all = Object.keys(files).sort().join();
    for (const until = Date.now() + 120_000; Date.now() < until;) {
      const kept = await (await caches.open('app')).keys();
      const names = kept.map(({ url }) => new URL(url).pathname);
      if (navigator.serviceWorker.controller && names.sort().join() === all) return;
      await new Promise((resolve) => setTimeout(resolve, 200));
    }
    throw new Error('The browser keeps something else than the app');
  });

test('the app opens without its service, as that last had it', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'wrenfold-offline-'));
  const update = join(folder, 'web');
  const built = buildUpdate(update);
  const started: RunningService[] = [];
  const start = async (webRoot: string, port = 0) => {
    const data = join(folder, 'data.db');
    const app = await startService({ port, data, dev: true, sample: true, webRoot });
    started.push(app);
    return app;
  };
  const first = await start(WEB_ROOT);
  const port = Number(new URL(first.url).port);
  const { context, page } = await openPhone();
  // Takes the service's place later. At first it accepts connections, but never answers.
  let status = 0;
  const other = createServer((_, answer) => {
    if (status) answer.writeHead(status).end('Another app');
  });
  try {
    await page.goto(first.url);
    await getIn(page, 'parent');
    await untilKept(page);
    await first.close();
    await page.goto(`${first.url}/settings`);
    await page.getByText(ABOUT).last().waitFor();

    const second = await start(update, port);
    // The open page is from the former build, and the new service doesn't have the files of that.
    await openPage(page, '/milestones');
    await page.getByRole('button', { name: `${t.milestones.once.first}, ` }).waitFor();
    await page.goto(`${first.url}/settings`);
    await page.getByText(ABOUT_LATER).last().waitFor();
    await untilKept(page);
    const stored = await page.evaluate(async () => {
      const answer = await caches.match('/');
      return [answer!.headers.get('cache-control'), await answer!.text()];
    });
    assert.deepEqual(stored, ['no-store', built]);
    await second.close();

    await new Promise<void>((ready) => other.listen(port, '127.0.0.1', ready));
    // 502 is what a proxy answers when the service behind it is down.
    for (const [says, shown] of [
      [0, ABOUT_LATER],
      [502, ABOUT_LATER],
      [500, 'Another app'],
    ] as const) {
      status = says;
      other.closeAllConnections();
      await page.reload();
      await page.getByText(shown).last().waitFor();
    }
  } finally {
    await context.close();
    other.closeAllConnections();
    other.close();
    // Services that are already closed throw an error.
    await Promise.allSettled(started.map(({ close }) => close()));
    rmSync(folder, { recursive: true });
  }
});

test('a first visit whose code breaks off tries again once the service answers', async () => {
  const app = await startApp();
  const { context, page } = await openPhone();
  try {
    // These requests fail: for code of the page, then whether the service is there, and at last for
    // the code of the database. SQLite itself asks three times before it gives up.
    const breaks = ['GET entry', 'HEAD ', 'GET worker', 'GET wa', 'GET wa', 'GET wa'];
    await context.route('**/*', async (route) => {
      const { pathname } = new URL(route.request().url());
      const [name] = pathname.split('/').at(-1)!.split('-');
      const at = breaks.indexOf(`${route.request().method()} ${name}`);
      if (at < 0) return route.continue();
      breaks.splice(at, 1);
      await route.abort();
    });
    await page.goto(app.url);
    // The page loads three times, with a pause after each failure.
    await button(page, 'English').waitFor({ timeout: 120_000 });
    assert.deepEqual(breaks, []);
  } finally {
    await context.close();
    await app.close();
  }
});

test('a slow start doesn’t begin anew when only an added script is missing', async () => {
  const app = await startApp();
  const { context, page } = await openPhone();
  let starts = 0;
  try {
    await context.route(`${app.url}/`, async (route) => {
      if (route.request().method() === 'GET') starts += 1;
      const response = await route.fetch();
      await route.fulfill({ response, body: withAdded(await response.text()) });
    });
    // Code of the database, without which the splash stays.
    await context.route('**/wa-*', async (route) => {
      await new Promise((resolve) => setTimeout(resolve, 8000));
      await route.continue();
    });
    await page.goto(app.url);
    await button(page, 'English').waitFor({ timeout: 120_000 });
    assert.equal(starts, 1);
  } finally {
    await context.close();
    await app.close();
  }
});

test('each script of the build has a smaller copy, which browsers don’t keep beside it', () => {
  const { files } = JSON.parse(readFileSync(`${WEB_ROOT}/files.json`, 'utf8'));
  const kept = Object.keys(files);
  const scripts = kept.filter((file) => file.endsWith('.js'));
  assert.ok(scripts.length > 0 && scripts.every((file) => existsSync(`${WEB_ROOT}${file}.br`)));
  assert.ok(!kept.some((file) => file.endsWith('.br')));
});

test('only a whole build of the same sources is taken for the next start', () => {
  const folder = mkdtempSync(join(tmpdir(), 'wrenfold-built-'));
  const page = join(folder, 'index.html');
  try {
    cpSync(WEB_ROOT, folder, { recursive: true });
    noteBuilt(folder, 'these');
    assert.equal(isBuiltFrom('these', folder), true);
    assert.equal(isBuiltFrom('others', folder), false);
    writeFileSync(page, readFileSync(page, 'utf8').slice(0, 1000));
    assert.equal(isBuiltFrom('these', folder), false);
  } finally {
    rmSync(folder, { recursive: true });
  }
});
