/*
 * Walks one phone through a whole visit: a look around as a guest, signing up, swiping between
 * tabs, answering notices, following a short book address and signing out. The steps share one
 * page and one service, so each starts from the state that the former ones left. Swipes are sent
 * as raw touch events and tried again when the tab doesn't change.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { type Page } from 'playwright-core';

import { button, enterAsGuest, giveConsent, goBack, openPage, signInByCode, tab } from './enter';
import { openPhone } from './open';
import { askForBook, startApp } from './start-app';

async function swipe(page: Page, from: number, to: number): Promise<void> {
  const phone = await page.context().newCDPSession(page);
  // Playwright's own touchscreen offers taps but no swipes, so the touches go through Chromium's
  // debugging protocol.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    phone.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: x === undefined ? [] : [{ x, y: 400 }],
    });
  await touch('touchStart', from);
  // The finger moves in five equal steps: from 300 to 100 it passes 260, 220, 180 and 140. A
  // single jump would give the page no movement to follow.
  for (let step = 1; step <= 5; step += 1)
    await touch('touchMove', from + ((to - from) * step) / 5);
  await touch('touchEnd');
}

const inFront = (page: Page, name: Parameters<typeof tab>[1]) =>
  tab(page, name).and(page.locator('[aria-selected="true"]')).waitFor();

/** Swipes again if nothing happens: on a busy machine, the page may not have been at rest yet. */
async function swipeTo(page: Page, name: Parameters<typeof tab>[1], from: number, to: number) {
  for (let tries = 3; tries > 0; tries--) {
    await page.waitForTimeout(1000);
    await swipe(page, from, to);
    const arrived = tab(page, name).and(page.locator('[aria-selected="true"]'));
    // A timeout becomes `false` here instead of an error, so that the loop can swipe again.
    if (
      await arrived.waitFor({ timeout: 5000 }).then(
        () => true,
        () => false,
      )
    )
      return;
  }
  // After three vain swipes, this last wait fails the test with an error that names the missing
  // tab.
  await inFront(page, name);
}

test('from a new phone to the family’s tabs, and out again', async () => {
  const app = await startApp({ sample: true });
  await askForBook(app);
  const { context, page } = await openPhone();
  try {
    // Replaces the browser's request for lasting storage with one that leaves a mark in
    // `sessionStorage`. It has to be in place before the app loads, and the wait after signing in
    // looks for that mark.
    await page.addInitScript(() => {
      StorageManager.prototype.persist = async () => {
        sessionStorage.setItem('asked', 'to keep everything');
        return true;
      };
    });
    await page.goto(app.url);
    await giveConsent(page);
    await enterAsGuest(page);
    await button(page, 'Sign up').tap();
    await signInByCode(page);
    await button(page, '豆包').waitFor();
    await page.waitForFunction(() => sessionStorage.getItem('asked'));
    assert.equal(await button(page, 'Sign up').count(), 0);

    await tab(page, 'plan').tap();
    await inFront(page, 'plan');
    await swipeTo(page, 'logs', 300, 100);
    await page.waitForURL('**/logs');
    await page.reload();
    await inFront(page, 'logs');
    // The splash takes every touch, so this tap waits until it is gone.
    await tab(page, 'logs').tap();
    await swipeTo(page, 'plan', 100, 300);

    await openPage(page, '/dev/kit?section=status');
    await button(page, 'long notice').tap();
    const said = page.getByRole('button', { name: /^The fox who read/ }).last();
    const inbox = page.getByText('Already happened');
    await said.tap();
    await page.waitForURL('**/book/1');
    await goBack(page);
    await page.getByText('To answer · 1').last().tap();
    await said.tap();
    await page.waitForURL('**/book/1');
    // Going back from the book must show the list of notices still open. The next step back closes
    // only that list, which is why the path is still `/dev/kit` afterwards.
    await goBack(page);
    await inbox.waitFor();
    await goBack(page);
    await inbox.waitFor({ state: 'hidden' });
    assert.equal(new URL(page.url()).pathname, '/dev/kit');

    // The short address has to turn into the page for opening a book, with `b` passed on as `isbn`
    // and `v` unchanged.
    await page.goto(`${app.url}/b?b=9787000000014&v=2`);
    await page.waitForURL('**/open-book?isbn=9787000000014&v=2');

    await page.goto(app.url);
    await tab(page, 'settings').tap();
    await button(page, 'Sign out').tap();
    await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).tap();
    await button(page, 'Look around first').waitFor();
    // The address changes a moment later than the page.
    await page.waitForURL('**/login');
  } finally {
    await context.close();
    await app.close();
  }
});
