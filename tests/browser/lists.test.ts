/*
 * Two phones sign in with different numbers to the same service. One makes a list, fills it with
 * three books, and arranges them by keyboard and by dragging; the other must then see that list
 * and its note. The order is read from the labels of the slider handles, so the checks compare
 * what the page shows and not what the service stores.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { type Page } from 'playwright-core';

import { strings } from '@/strings';

import { button, getIn } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { drag, raise, subTab } from './shelf-page';
import { startApp } from './start-app';

const t = strings('en');
const { bookLists } = t;

const handles = (page: Page) => page.getByRole('slider');
/**
 * `evaluateAll` doesn't wait and returns an empty array if there are no handles yet. Callers first
 * wait for a handle or repeat the check.
 */
const titles = (page: Page) =>
  handles(page).evaluateAll((all) => all.map((one) => one.getAttribute('aria-label')));

async function open(url: string, phone: string) {
  const { context, page } = await openPhone();
  await page.goto(url);
  await getIn(page, 'parent', 'en', phone);
  return { context, page };
}

test('a list is made, filled and arranged; the other parent finds it so', async () => {
  const app = await startApp({ sample: true });
  const mum = await open(app.url, '13800000001');
  const dad = await open(app.url, '13800000002');
  try {
    const { page } = mum;
    await raise(page);
    await subTab(page, /^Lists/).tap();
    await button(page, bookLists.newList).tap();
    await page.getByRole('textbox', { name: bookLists.newList }).fill('Weekend');
    await button(page, t.common.ok).tap();

    await button(page, bookLists.addBooks).tap();
    const offered = page.getByRole('checkbox', { checked: false });
    // `offered` matches only unchecked boxes, so its first match moves on to another book after
    // each tick. Waiting for the checked box at `left - 1` makes sure that the tick has arrived:
    // in the second pass, `nth(1)` is the second checked box. The first book is ticked by
    // keyboard, the others by touch.
    for (const left of [1, 2, 3]) {
      await (left === 1 ? offered.first().press('Space') : offered.first().tap());
      await page
        .getByRole('checkbox', { checked: true })
        .nth(left - 1)
        .waitFor();
    }
    await button(page, t.common.done).tap();

    await button(page, t.menuMore).tap();
    await page.getByRole('button', { name: bookLists.tidySub }).tap();
    await handles(page).nth(2).waitFor();
    const [first, second, third] = await titles(page);
    await handles(page).first().press('ArrowDown');
    await eventually(async () => assert.deepEqual(await titles(page), [second, first, third]));
    // The order is now second, first, third. Dragging the top handle to 10 pixels below the top
    // edge of the next one swaps the two back.
    const { x, y } = (await handles(page).nth(0).boundingBox())!;
    const below = (await handles(page).nth(1).boundingBox())!;
    await drag(page, x + 10, y + 10, below.y + 10);
    await eventually(async () => assert.deepEqual(await titles(page), [first, second, third]));
    await page.getByRole('textbox').first().fill('Short enough');
    await button(page, t.common.done).tap();
    await page.getByText('Short enough').waitFor();

    // This page was opened before the list existed, so it loads anew to fetch it.
    await dad.page.reload();
    await raise(dad.page);
    await subTab(dad.page, /^Lists/).tap();
    await dad.page.getByRole('button', { name: /^Weekend/ }).tap();
    await dad.page.getByText('Short enough').waitFor();
  } finally {
    await mum.context.close();
    await dad.context.close();
    await app.close();
  }
});
