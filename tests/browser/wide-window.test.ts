/*
 * Runs the app in windows larger than a phone's and checks its layout and its answers to mouse,
 * wheel and keys in a browser. The tests share no state: each starts its own app with the sample
 * family, opens a context of the size it needs, signs in as a parent, and closes both in
 * `finally`. What is seen is read from the live page, through bounding boxes and
 * `elementFromPoint`. As scrolling and animations take time, a check either repeats under
 * `eventually` or follows a fixed wait.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { type Page } from 'playwright-core';

import { Column, ShelfColumn } from '@/constants/metrics';
import { strings } from '@/strings';

import { idOf } from '../../service/catalogue/books';
import { button, getIn, goBack, openPage, tab } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');
const LAPTOP = { width: 1280, height: 800 };
const KEYBOARD = 400;
const PAGES = [
  `/book/${idOf('adun-awake')}`,
  '/analytics',
  '/book-search?q=owl',
  '/discover-lists',
  '/faq',
  '/lender/none',
  '/milestones',
  '/reports',
  '/statement',
];

/** The texts and buttons in front that are wider than they may be. */
const tooWide = (page: Page, most: number) =>
  page.locator('[dir=auto], [role=button]').evaluateAll(
    (all, limit) =>
      all.flatMap((one) => {
        const { x, y, width, height } = one.getBoundingClientRect();
        // The centre decides what is in front. Outside the window `elementFromPoint` gives null,
        // and under another page it gives a foreign element; `contains` is false for both, so such
        // elements are not measured.
        const seen = document.elementFromPoint(x + width / 2, y + height / 2);
        return width > limit && one.contains(seen) ? one.textContent : [];
      }),
    most,
  );

test('in a wide window rows stand in a column, and the wheel and the keyboard find their place', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone(LAPTOP);
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await button(page, t.home.shelfTitle).tap();
    await page.getByRole('tab', { name: /^Want to read/ }).tap();
    await page.getByText(t.wishlistPage.intro).waitFor();
    assert.deepEqual(await tooWide(page, ShelfColumn.maxWidth), []);

    for (const name of ['plan', 'logs', 'settings'] as const) {
      await tab(page, name).tap();
      await page.waitForTimeout(1000);
      assert.deepEqual(await tooWide(page, Column.maxWidth), [], name);
    }
    const row = button(page, t.settingsPage.addChild);
    await tab(page, 'settings').hover();
    const { y } = (await row.boundingBox())!;
    // The pointer rests on the tab, not on the rows, when the wheel turns.
    await page.mouse.wheel(0, 100);
    await eventually(async () => assert.ok((await row.boundingBox())!.y < y));
    await page.keyboard.press('PageDown');
    // The bound is stricter than the one above: the wheel asked for 100 pixels, so what remains of
    // its movement can't pass for the effect of the key.
    await eventually(async () => assert.ok((await row.boundingBox())!.y < y - 100));

    await row.tap();
    await page.getByRole('textbox').tap();
    await page.evaluate((height) => {
      // An own property hides the browser's getter, while `innerHeight` keeps its value, as under
      // a real keyboard that lies over the page. The app learns of it through the event alone.
      Object.defineProperty(visualViewport, 'height', { value: innerHeight - height });
      visualViewport!.dispatchEvent(new Event('resize'));
    }, KEYBOARD);
    await eventually(async () => {
      const save = await button(page, t.common.save).boundingBox();
      // With 800 - 400, the lower edge of the button may lie at 400 at most.
      assert.ok(save!.y + save!.height <= LAPTOP.height - KEYBOARD);
    });

    // Loading the page anew drops the imitated keyboard and the open sheet before widths are
    // measured again.
    await page.goto(app.url);
    await tab(page, 'shelf').waitFor();
    for (const route of PAGES) {
      await openPage(page, route);
      await page.waitForTimeout(1000);
      assert.deepEqual(await tooWide(page, Column.maxWidth), [], route);
    }
    // `offsetWidth` includes borders and a scrollbar, `clientWidth` neither. Two borders of 1
    // pixel differ by 2 and pass; a scrollbar 15 pixels wide is found.
    const narrowed = await page
      .locator('div')
      .evaluateAll((all) =>
        (all as HTMLElement[]).filter((one) => one.offsetWidth - one.clientWidth > 4),
      );
    assert.equal(narrowed.length, 0, 'a scrollbar takes room from the page');
  } finally {
    await context.close();
    await app.close();
  }
});

test('a turned tablet shows the same books, also if a page covered them meanwhile', async () => {
  const app = await startApp({ sample: true });
  const upright = { width: 820, height: 1180 };
  const flat = { width: 1180, height: 820 };
  const { context, page } = await openPhone(upright);
  const middleBook = async () => {
    // Nothing on the page tells when the shelf has come to rest.
    await page.waitForTimeout(700);
    return page.evaluate(() => {
      // The point is 300 pixels down and 30 left of the centre: x is 380 in the upright window and
      // 560 in the flat one. Without a button there, the result is empty.
      const seen = document.elementFromPoint(innerWidth / 2 - 30, 300);
      return seen?.closest('[role=button]')?.ariaLabel;
    });
  };
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await button(page, t.home.shelfTitle).tap();
    const first = await middleBook();
    await page.mouse.move(380, 600);
    await page.mouse.wheel(0, 700);
    const book = await middleBook();
    // Without a book at that point, or without any scrolling, the comparisons below would hold for
    // no reason.
    assert.ok(first && book && book !== first);
    await page.setViewportSize(flat);
    // The flat window may have another book at that point, so its own result is kept to compare
    // with at the end.
    const bookWhenFlat = await middleBook();
    await page.setViewportSize(upright);
    assert.equal(await middleBook(), book);

    await button(page, book).tap();
    await page.waitForURL('**/book/*');
    // The window turns while the book's page covers the shelf. After going back, the shelf has to
    // stand where it stood when it was turned in full view.
    await page.setViewportSize(flat);
    await goBack(page);
    await page.waitForURL(`${app.url}/`);
    assert.equal(await middleBook(), bookWhenFlat);
  } finally {
    await context.close();
    await app.close();
  }
});

test('a mouse swipes to the next tab and card, and selects no text on its way', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone(LAPTOP);
  const drag = async (y: number) => {
    await page.mouse.move(800, y);
    await page.mouse.down();
    // The steps give the page several moves on the way from 800 to 600, as a hand would, instead
    // of one jump.
    await page.mouse.move(600, y, { steps: 5 });
    await page.mouse.up();
    assert.equal(await page.evaluate(() => getSelection()!.toString()), '');
  };
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await button(page, t.home.shelfTitle).tap();
    const search = page.getByRole('textbox');
    await search.tap();
    await drag((await search.boundingBox())!.y + 20);
    await page.waitForTimeout(500);
    // A drag that starts in the field belongs to its text. Nothing should happen here, so there is
    // no change to wait for: after a pause, the search must still have the focus.
    assert.equal(await search.and(page.locator(':focus')).count(), 1, 'swiped while selecting');

    await tab(page, 'plan').tap();
    await page.getByRole('tab', { name: t.tabs.plan, selected: true }).waitFor();
    await drag(30);
    await page.getByRole('tab', { name: t.tabs.logs, selected: true }).waitFor();

    await openPage(page, `/coread/${idOf('adun-awake')}`);
    const title = await page.getByText(t.coread.tipsTitleSolo).boundingBox();
    const y = title!.y + 80;
    // Reads what lies in the middle of the window, 1280 / 2, at a fixed height below the title of
    // the tips. Another text there means that another card has come.
    const shown = () => page.evaluate((at) => document.elementFromPoint(640, at)!.textContent, y);
    const first = await shown();
    await drag(y);
    await eventually(async () => assert.notEqual(await shown(), first));
  } finally {
    await context.close();
    await app.close();
  }
});
