import assert from 'node:assert/strict';
import { test } from 'node:test';

import { type Locator, type Page } from 'playwright-core';

import { strings } from '@/strings';

import { button, getIn, goBack, scanToRead, tab } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');

/** Taps a button. A question or badge that covers it after a reading is closed first. */
async function tapBelow(page: Page, target: Locator): Promise<void> {
  for (let tries = 0; tries < 6; tries += 1) {
    // This only tries whether a tap would get through. A real one might be late on a busy machine,
    // and a second one would undo it.
    const isFree = await target.tap({ trial: true, timeout: 2500 }).then(
      () => true,
      () => false,
    );
    if (isFree) break;
    await page.keyboard.press('Escape');
  }
  await target.tap();
}

/** Opens the plan tab, and chooses the child that is read to. */
async function openPlan(url: string, phone: string) {
  const { context, page } = await openPhone();
  await page.goto(url);
  await getIn(page, 'parent', 'en', phone);
  await tab(page, 'plan').tap();
  await tapBelow(page, button(page, '豆包'));
  await button(page, '果果').tap();
  await page.getByText(t.planPage.themeLabel, { exact: true }).waitFor();
  return { context, page };
}

test('a week is planned, read, taken back and changed, and the other phone sees it', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPlan(app.url, '13800000003');
  try {
    await button(page, t.capsule.actionPlan).tap();
    await page.getByRole('button', { name: new RegExp(`^${t.planPage.paceRow}`) }).tap();
    for (let times = 0; times < 2; times += 1)
      await button(page, `${t.planPage.timesLabel} ＋`).tap();
    await button(page, t.planPage.saveSettings).tap();
    await button(page, t.planPage.regenerate).tap();
    await page.getByText('0 / 10').waitFor();

    const checkIn = page.getByRole('button', { name: t.planPage.markRead, exact: true }).first();
    const undo = page.getByRole('button', { name: t.planPage.undoRead }).first();
    await tapBelow(page, checkIn);
    await button(page, t.common.ok).tap();
    await page.getByText('1 / 10').waitFor();
    await tapBelow(page, undo);
    await page.getByText('0 / 10').waitFor();

    const swap = page.getByRole('button', { name: new RegExp(`^${t.planPage.swap} `) }).first();
    const old = (await swap.getAttribute('aria-label'))!;
    await tapBelow(page, swap);
    await button(page, t.planPage.swapReasons.too_easy).tap();
    const swapIt = page.getByRole('button', { name: /^Swap (to|this book)/ }).last();
    const swapped = page.getByText(t.planPage.swappedToast).first();
    // A notice can take the button's place just as it is tapped. Then the tap is repeated.
    let isTold = false;
    for (let tries = 0; !isTold && tries < 4; tries += 1) {
      await swapIt.tap();
      isTold = await swapped.waitFor({ timeout: 8000 }).then(
        () => true,
        () => false,
      );
    }
    assert.ok(isTold);
    // Until the sheet is gone, its own button is found. The other book is there a moment later.
    let now = old;
    await eventually(async () => {
      now = (await swap.getAttribute('aria-label'))!;
      assert.ok(![old, t.planPage.swapTitle].includes(now));
    });

    const other = await openPlan(app.url, '13800000002');
    await other.page.getByRole('button', { name: now }).first().waitFor();
    assert.equal(await other.page.getByRole('button', { name: old }).count(), 0);
    await other.context.close();
  } finally {
    await context.close();
    await app.close();
  }
});

test('the plan shows today’s books, though another page covered it while it was drawn', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPlan(app.url, '13800000003');
  try {
    await page.goto(app.url);
    await scanToRead(page).tap();
    const today = page.getByText(new RegExp(`^${t.planPage.todayLabel(0)}( ·|$)`));
    await today.waitFor({ state: 'attached' });
    await goBack(page);
    await tab(page, 'plan').tap();
    await eventually(async () => {
      const { x } = (await today.boundingBox())!;
      assert.ok(x > 0 && x < 195, `Today begins at ${x}`);
    });
  } finally {
    await context.close();
    await app.close();
  }
});
