/*
 * Drives the shelf with fingers, a mouse wheel and taps, and checks what then stands on the
 * screen. Each test passes its steps to `withShelf`, which starts a service with sample data,
 * signs in as a parent and closes both browser and service at the end. The sign-in leaves the
 * books down, so a test brings them up first, by `raise` or by the wheel. Positions that settle
 * after an animation are checked through `eventually`, not once.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { type Page } from 'playwright-core';

import { strings } from '@/strings';

import { button, getIn, reload } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { books, countBooks, drag, raise, subTab } from './shelf-page';
import { startApp } from './start-app';

const t = strings('en');

/**
 * The closing calls stand in `finally`, so a failed step in `act` doesn't leave a browser or a
 * service running behind it.
 */
async function withShelf(act: (page: Page) => Promise<void>): Promise<void> {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await act(page);
  } finally {
    await context.close();
    await app.close();
  }
}

test('the books come up with a swipe and go when their top is pulled down', () =>
  withShelf(async (page) => {
    const search = books(page);
    await raise(page);
    // In the middle of the list a pull only scrolls.
    await drag(page, 190, 600, 200);
    // The list was just scrolled by about 400 pixels, and this pull takes back 120 of them. It is
    // not at its top yet, so the books have to stay.
    await drag(page, 190, 300, 420);
    await search.waitFor();
    // About 280 pixels are left to the top, so a pull of 450 surely gets there. The books go with
    // the next pull, which begins at the top.
    await drag(page, 190, 250, 700);
    // A busy browser tells a moment later that the list has reached its top.
    await page.waitForTimeout(300);
    await drag(page, 190, 300, 500);
    await search.waitFor({ state: 'hidden' });
  }));

test('a wheel brings the books up and down, and a pull on a sheet over them leaves them there', () =>
  withShelf(async (page) => {
    const search = books(page);
    await button(page, '豆包').tap({ trial: true });
    // The wheel turns whatever lies under the mouse, so the mouse has to stand over the page
    // first.
    await page.mouse.move(190, 400);
    await page.mouse.wheel(0, 100);
    await search.waitFor();

    await page.getByRole('button', { name: /^Language/ }).tap();
    const english = page.getByText(t.home.langEn, { exact: true });
    await english.waitFor();
    // The pull starts on a row of the open sheet, with the books behind it. If it reached them,
    // the search would be gone after the sheet has closed.
    await drag(page, 190, (await english.boundingBox())!.y, 700);
    await button(page, t.common.cancel).tap();
    await english.waitFor({ state: 'detached' });
    await search.waitFor();

    await page.mouse.wheel(0, -100);
    await search.waitFor({ state: 'hidden' });
  }));

test('borrowed books go back together, and one returns to the shelf', () =>
  withShelf(async (page) => {
    await raise(page);
    await page.getByRole('button', { name: new RegExp(`^${t.home.chipBorrowed(0)}`) }).tap();
    // The counts are read first, so the test doesn't depend on the size of the sample. With 20 on
    // the shelf and 5 away, it expects 18 and 7 after the return, then 19 once one is restored.
    const [shelved, away] = await countBooks(page);
    await button(page, t.awayBatch.tidy).tap();
    await page.getByRole('checkbox').nth(0).tap();
    await page.getByRole('checkbox').nth(1).tap();
    // A swipe of 200 pixels to the left, almost level. Both ticks have to outlast it, or the count
    // wouldn't fall by two.
    await drag(page, 300, 400, 405, 100);
    await button(page, t.awayBatch.actionBulkReturn).tap();
    await subTab(page, new RegExp(`^Shelf ${shelved - 2}$`)).waitFor();

    await subTab(page, new RegExp(`^Not on shelf ${away + 2}$`)).tap();
    await page.getByRole('button', { name: t.home.restore }).first().tap();
    await subTab(page, new RegExp(`^Shelf ${shelved - 1}$`)).waitFor();
  }));

test('the shelf stays as it was arranged, and its letters lead to the books', () =>
  withShelf(async (page) => {
    await raise(page);
    const lastChip = button(page, t.home.chipUnread);
    const arrange = button(page, t.shelfView.button);
    await lastChip.tap();
    await eventually(async () => {
      const chip = (await lastChip.boundingBox())!;
      assert.ok(chip.x + chip.width <= (await arrange.boundingBox())!.x);
    });
    await button(page, t.home.chipAll).tap();

    await arrange.tap();
    await page.getByRole('radio', { name: t.shelfView.orderTitle }).tap();
    await button(page, t.common.back).tap();
    await reload(page);
    await raise(page);

    const strip = page.getByLabel(t.shelfView.letterIndex);
    const { x, y, height } = (await strip.boundingBox())!;
    await strip.tap({ position: { x: 10, y: height / 2 + 5 * 14 } });
    const book = page.getByRole('button', { name: /^Socks on Saturn/ });
    await book.waitFor();
    // The book may count as visible before the list has come to rest, so its place is what shows
    // that the letter led there.
    await eventually(async () => assert.ok((await book.boundingBox())!.y < 400));

    // A finger that moves down the letters doesn't pull the books down. What a search then finds
    // begins at the top.
    await drag(page, x + 10, y + 40, y + 240);
    await books(page).fill('the');
    const first = page.getByRole('button', { name: /^The/ }).first();
    await first.waitFor();
    await eventually(async () => assert.ok((await first.boundingBox())!.y > 0));
  }));
