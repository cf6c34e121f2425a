/*
 * Walks one signed-in parent through two badges: the first is shared and arrives as a PNG
 * download, the second leads on to a book page. Each step needs the page that the step before it
 * left open.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { strings } from '@/strings';

import { button, getIn, openPage } from './enter';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');

test('a badge is found on the wall, shared as an image, and leads to its book', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await openPage(page, '/milestones');
    const first = page.getByRole('button', { name: `${t.milestones.once.first}, ` });
    await first.tap();
    await button(page, t.milestones.shareAction).tap();
    // Starts to listen before the tap and awaits the result only afterwards. A download that began
    // before the wait was set up would be missed.
    const image = page.waitForEvent('download');
    await button(page, t.weekShare.share).tap();
    assert.match((await image).suggestedFilename(), /\.png$/);
    await page.keyboard.press('Escape');

    await page.getByRole('button', { name: `${t.milestones.me} · ` }).tap();
    await page.getByRole('button', { name: t.contribBadges.once.c_safety }).tap();
    await page.getByRole('button', { name: t.contribBadges.safetyMeta('').slice(0, 12) }).tap();
    await page.waitForURL(/\/book\//);
  } finally {
    await context.close();
    await app.close();
  }
});
