/*
 * Tests scanning against Chromium's fake camera, once for what it reads and once for how the app
 * follows the browser's permission. The first test feeds it a film of a barcode and lets the
 * browser grant access by itself. The second leaves out that automatic grant and switches the
 * permission from outside, over the DevTools protocol.
 */
import assert from 'node:assert/strict';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';

import { strings } from '@/strings';

import { writeBarcodeVideo } from './barcode-video';
import { getIn, scanToRead } from './enter';
import { openPhone } from './open';
import { startApp } from './start-app';

test('the camera reads the barcode of a book', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'wrenfold-'));
  const video = join(folder, 'book.y4m');
  // The film has to be on disk before the browser starts, since its path is one of the launch
  // arguments.
  writeBarcodeVideo(video, '9799912345675');
  const app = await startApp();
  const { context, page } = await openPhone({
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-video-capture=${video}`,
    ],
  });
  try {
    await page.goto(`${app.url}/dev/camera`);
    const code = page.getByLabel('code');
    // The digits may stand in the labelled element itself or in one inside it, so either match
    // ends the wait.
    await code
      .getByText(/\d/)
      .or(code.filter({ hasText: /\d/ }))
      .first()
      .waitFor();
    assert.equal(await code.textContent(), '9799912345675');
  } finally {
    await context.close();
    await app.close();
    rmSync(folder, { recursive: true });
  }
});

test('a camera that the browser blocks, also while it runs, opens as soon as it is allowed', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone({ args: ['--use-fake-device-for-media-stream'] });
  const browser = await context.newCDPSession(page);
  const set = (setting: 'denied' | 'granted') =>
    browser.send('Browser.setPermission', { permission: { name: 'camera' }, setting });
  try {
    await set('denied');
    await page.goto(app.url);
    await getIn(page, 'parent');
    await scanToRead(page).tap();
    // The first round starts with the camera blocked. The second blocks it while the video from
    // the first is running. Nothing is tapped in between, so the app has to notice each change by
    // itself.
    for (let blocked = 0; blocked < 2; blocked += 1) {
      await set('denied');
      await page.getByText(strings('en').scan.browserBlocksCamera).waitFor();
      await set('granted');
      await page.locator('video').waitFor();
    }
  } finally {
    await context.close();
    await app.close();
  }
});
