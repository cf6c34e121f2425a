/*
 * Tries sheets, chips and wheels on the app's `/dev/kit` page, with the ways back and with taps in
 * quick succession. The first test opens sheets on top of each other and closes them one by one.
 * The others tap the same place again after the first tap has changed what lies there: a sheet and
 * a chip must ignore the early second tap, while a wheel must take it. They measure places before
 * the first tap, as these shift afterwards.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { strings } from '@/strings';

import { focusedDialog, goBack } from './enter';
import { eventually } from './eventually';
import { openPhone } from './open';
import { startApp } from './start-app';
import { tapsAt } from './taps-at';

test('the way back closes what lies on top first, and the page stays as it was', async () => {
  const app = await startApp();
  const { context, page } = await openPhone();
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).last().tap();
  // Each open list has one such row, so the count tells how many of them are open.
  const rows = () => page.getByText('Row 1', { exact: true }).count();
  // Waits until exactly this many lists are left. It also serves after opening, where it waits for
  // both to be there.
  const closed = (left: number) => eventually(async () => assert.equal(await rows(), left));
  try {
    await page.goto(`${app.url}/dev/kit?lang=en`);
    const start = page.url();
    await tap('sheet');
    await tap('plain');
    await tap('one more');
    await closed(2);

    await goBack(page);
    await closed(1);
    await goBack(page);
    await closed(0);
    await tap('plain');
    await tap('one more');
    await closed(2);
    await focusedDialog(page);
    // The key is held down, and closes only one sheet.
    await page.keyboard.down('Escape');
    // A second press without a release in between is what a held key sends: Playwright marks it as
    // a repeat. Of two lists one must remain.
    await page.keyboard.down('Escape');
    await page.keyboard.up('Escape');
    await closed(1);
    await page.keyboard.press('Escape');
    await closed(0);
    await page.getByText('closed closed', { exact: true }).waitFor();
    // Closing sheets must not have used up a step of the page's own history.
    assert.equal(page.url(), start);
  } finally {
    await context.close();
    await app.close();
  }
});

test('the second of two quick taps closes nothing that the first has opened', async () => {
  const app = await startApp();
  const { context, page } = await openPhone();
  const row = page.getByText('Row 1', { exact: true });
  try {
    await page.goto(`${app.url}/dev/kit?lang=en`);
    await page.getByRole('button', { name: 'sheet', exact: true }).tap();
    // Prepared while the button can still be reached, since the sheet it opens will cover it.
    const tapAfter = await tapsAt(page.getByRole('button', { name: 'plain' }));
    await tapAfter(0);
    await row.waitFor();
    await tapAfter(300);
    await tapAfter(600);
    // If the sheet were closing, it would be gone after this time.
    await page.waitForTimeout(1000);
    assert.equal(await row.count(), 1);
    // The guard against quick taps must end again: this later tap does close the list.
    await tapAfter(1600);
    await row.waitFor({ state: 'detached' });
  } finally {
    await context.close();
    await app.close();
  }
});

test('a chip that scrolls under the finger is not chosen by the second of two quick taps', async () => {
  const app = await startApp();
  const { context, page } = await openPhone({ width: 360 });
  const chip = (name: string) => page.getByRole('button', { name });
  try {
    await page.goto(`${app.url}/dev/kit?lang=en&section=options`);
    await page.locator('#splash').waitFor({ state: 'detached' });
    const { x, width } = (await chip('Right for Mia').boundingBox())!;
    const tapAfter = await tapsAt(chip('Right for Mia'));
    await tapAfter(0);
    // Waits until another chip has slid under the place that was tapped. With a chip that began at
    // 200 and was 120 wide, the next one must begin left of 260. Before that, a second tap would
    // prove nothing.
    await eventually(async () =>
      assert.ok((await chip('Picture books').boundingBox())!.x < x + width / 2),
    );
    await tapAfter(200);
    assert.equal(await chip('Right for Mia').getAttribute('aria-pressed'), 'true');
  } finally {
    await context.close();
    await app.close();
  }
});

test('each of two quick taps turns a wheel', async () => {
  const app = await startApp();
  const { context, page } = await openPhone();
  const minutes = page.getByRole('radiogroup', { name: strings('en').dateWheel.minutes });
  const minute = (name: string) => minutes.getByRole('radio', { name });
  try {
    await page.goto(`${app.url}/dev/kit?lang=en&section=wheels`);
    await page.getByText('23:30').waitFor();
    // Until the splash is gone, it takes every touch.
    await page.locator('#splash').waitFor({ state: 'detached' });
    const tapAfter = await tapsAt(minute('31'));
    const place = await minute('31').boundingBox();
    await tapAfter(0);
    // The wheel has turned by one when 32 stands exactly where 31 was. The next tap at this place
    // must then go on from 31 to 32.
    await eventually(async () => assert.deepEqual(await minute('32').boundingBox(), place));
    await tapAfter(200);
    await page.getByText('23:32').waitFor();
  } finally {
    await context.close();
    await app.close();
  }
});
