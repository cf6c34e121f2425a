/*
 * Follows a parent from the analytics page to a reading log as a PDF, which leaves the app in two
 * ways: as a download, and through the browser's share function. The first test also reads the
 * file's bytes and opens the log again by the token in the page's address. The second runs with
 * `SLOW_SHARING`, which replaces parts of the browser before the app loads, and listens for what
 * that script writes to the console.
 */
import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import { test } from 'node:test';

import { strings } from '@/strings';

import { button, getIn, openPage } from './enter';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');

test('a year of reading is looked through, and handed to the teacher', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await openPage(page, '/analytics');
    await page.getByText(t.analytics.calendar).waitFor();
    await button(page, t.analytics.tabTaste).tap();
    await page.getByText(t.analytics.readers).waitFor();

    await openPage(page, '/statement');
    await button(page, t.statement.presets.lastMonth).tap();
    await button(page, t.statement.generate).tap();
    const document = page.waitForEvent('download', { timeout: 60_000 });
    await button(page, t.statement.sharePdf).tap();
    const file = await document;
    assert.match(file.suggestedFilename(), /^Reading log-[\w-]+\.pdf$/);
    // In latin1 each byte becomes one character, so the binary file can be searched as text
    // without bytes being lost or merged.
    const pdf = await readFile(await file.path(), 'latin1');
    assert.ok(pdf.startsWith('%PDF-1.4') && pdf.includes('/DCTDecode'));

    // Opens the address in the printed code, as a phone without the app does.
    const token = new URL(page.url()).searchParams.get('token')!;
    // This request comes from Node and carries none of the browser's cookies or storage, so the
    // token alone has to bring up the log.
    const found = await fetch(`${app.url}/?rs=${token}&r=gl`);
    assert.match(await found.text(), new RegExp(t.statement.doc.heading));
  } finally {
    await context.close();
    await app.close();
  }
});

/**
 * A browser that can share, on a phone so slow that drawing a page takes longer than the browser
 * remembers a tap. `SHARED` in the console names what has been shared.
 */
const SLOW_SHARING = `{
  let isActive = false;
  addEventListener('click', (event) => (isActive ||= event.isTrusted), true);
  const { toBlob } = HTMLCanvasElement.prototype;
  HTMLCanvasElement.prototype.toBlob = function (...values) {
    isActive = false;
    toBlob.apply(this, values);
  };
  Object.defineProperty(navigator, 'userActivation', { get: () => ({ isActive }) });
  navigator.canShare = () => true;
  navigator.share = async ({ files }) => {
    if (!isActive) throw new DOMException('no tap', 'NotAllowedError');
    console.log('SHARED ' + files[0].name);
  };
}`;

// The first tap sets `isActive`, but drawing a page with `toBlob` clears it, so a share attempted
// after that is refused with `NotAllowedError`. The app then has to offer `shareReady`, and that
// tap sets `isActive` again just before the file is shared.
test('a slow phone shares a reading log with the second tap', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    // Init scripts run only in documents that load after they are added, so this has to come
    // before `goto`.
    await page.addInitScript(SLOW_SHARING);
    await page.goto(app.url);
    await getIn(page, 'parent');
    await openPage(page, '/statement');
    await button(page, t.statement.presets.lastMonth).tap();
    await button(page, t.statement.generate).tap();
    let saved = 0;
    page.on('download', () => (saved += 1));
    await button(page, t.statement.sharePdf).tap();
    const shared = page.waitForEvent('console', (line) => line.text().startsWith('SHARED'));
    await button(page, t.statement.shareReady).tap();
    assert.match((await shared).text(), /Reading log-[\w-]+\.pdf$/);
    // Downloads were counted from before the first tap, so a refused share that fell back to
    // saving the file would show here.
    assert.equal(saved, 0);
  } finally {
    await context.close();
    await app.close();
  }
});
