/*
 * Checks the wide layout, where the app stands in an iframe. Taps and texts go through `column`,
 * into the frame, while the address is read from the outer page, which has to follow. The sign-in
 * comes first, before the page is widened and loaded again.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { strings } from '@/strings';

import { getIn } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');
const TABLET = { width: 820, height: 1100 };
const KEYBOARD = 400;

test('on a tablet the address names the open page, and a sheet stands above the keyboard', async () => {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  const column = page.frameLocator('iframe');
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await page.setViewportSize(TABLET);
    await page.reload();
    await column.getByRole('tab', { name: t.tabs.settings }).tap();
    await page.waitForURL(/settings/);
    await column.getByRole('button', { name: t.settingsPage.faqRow }).tap();
    await column.getByText('Data and account').first().waitFor();
    // The difference of the two widths is borders and scrollbar together. Up to 4 pixels pass as
    // borders.
    const narrowed = await column
      .locator('div')
      .evaluateAll((all) =>
        (all as HTMLElement[]).filter((one) => one.offsetWidth - one.clientWidth > 4),
      );
    assert.equal(narrowed.length, 0, 'a scrollbar takes room from the page');

    await page.goto(`${app.url}/settings`);
    await column.getByRole('button', { name: t.settingsPage.addChild }).tap();
    await column.getByRole('textbox').tap();
    // No real keyboard opens here. The page is told that 1100 - 400 = 700 pixels are left to see,
    // and the event makes it look again. The lower edge of the save button then has to be at 700
    // or above.
    await page.evaluate((height) => {
      Object.defineProperty(visualViewport, 'height', { value: innerHeight - height });
      visualViewport!.dispatchEvent(new Event('resize'));
    }, KEYBOARD);
    await eventually(async () => {
      const save = await column.getByRole('button', { name: t.common.save }).boundingBox();
      assert.ok(save!.y + save!.height <= TABLET.height - KEYBOARD);
    });
  } finally {
    await context.close();
    await app.close();
  }
});
