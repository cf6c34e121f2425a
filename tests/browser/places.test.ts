/*
 * Plays one story on two phones. The first gives a book a new spot with its own photo, names a
 * part of that photo, merges the spot into another one and changes the order of the photos. The
 * second phone then signs in to the same service and must find the book under the merged spot. The
 * steps build on each other, so each waits for what the step before it brought to the screen, and
 * the second phone loads the app after the first one's changes have been sent.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { type Page } from 'playwright-core';
import sharp from 'sharp';

import { strings } from '@/strings';

import { idOf } from '../../service/catalogue/books';
import { button, getIn, openPage, signInByCode, giveConsent } from './enter';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');
const BOOK = `/book/${idOf('adun-awake')}`;

/** Puts a finger down, holds it there, and lifts it elsewhere. */
async function drag(
  page: Page,
  from: [number, number],
  to: [number, number],
  heldMs = 0,
): Promise<void> {
  // Playwright's own touchscreen can just tap, so the finger is moved through the DevTools
  // protocol, which ties this helper to Chromium.
  const phone = await page.context().newCDPSession(page);
  // The protocol wants an empty list of points when the last finger lifts, which is why `touchEnd`
  // is sent without a position.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...at: [number, number][]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints: at.map(([x, y]) => ({ x, y })) });
  await touch('touchStart', from);
  await page.waitForTimeout(heldMs);
  // Five even moves, so the page sees a path and not one jump. From [80, 300] to [240, 400] they
  // go to [112, 320], [144, 340] and so on, and the last one lands exactly on the target. If both
  // ends are the same, the finger stays in place, which makes this a long press.
  for (let step = 1; step <= 5; step += 1) {
    const part = (axis: 0 | 1) => from[axis] + ((to[axis] - from[axis]) * step) / 5;
    await touch('touchMove', [part(0), part(1)]);
  }
  await touch('touchEnd');
}

const field = (page: Page, name: string) => page.getByRole('textbox', { name });

/** A photo from a phone that was held upright: stored on its side, with a note to turn it. */
const uprightPhoto = (width: number, height: number) =>
  sharp({ create: { width: height, height: width, channels: 3, background: '#b98a5a' } })
    .withMetadata({ orientation: 6 })
    .jpeg()
    .toBuffer();

test('a book stands on a new spot, and everybody finds it there', async () => {
  const app = await startApp({ sample: true });
  const phones = [await openPhone(), await openPhone()];
  const [mum, dad] = phones.map(({ page }) => page) as [Page, Page];
  try {
    await mum.goto(app.url);
    await getIn(mum, 'parent');
    await button(mum, '豆包').waitFor();
    await openPage(mum, BOOK);
    await button(mum, t.bookHome.locationUpdate).tap();
    // The wait begins before the tap, since an event that fires earlier would be missed.
    const chooser = mum.waitForEvent('filechooser');
    await button(mum, t.coverLibrary).tap();
    const buffer = await uprightPhoto(900, 1200);
    await (await chooser).setFiles({ name: 'hall.jpg', mimeType: 'image/jpeg', buffer });
    await field(mum, t.locationEditor.nameTitle).fill('Hall');
    const shown = mum.locator('img[src^="blob:"]').last();
    // The natural size is 0 until the picture is loaded, so it is decoded before it is measured.
    const size = await shown.evaluate(async (photo: HTMLImageElement) => {
      await photo.decode();
      return [photo.naturalWidth, photo.naturalHeight];
    });
    // The file holds 1200 × 900 pixels and a note to turn them. Upright that is 900 × 1200, and at
    // a width of 1280 the height is 1280 × 1200 / 900 ≈ 1707. Had the note been ignored, the
    // picture would be wider than high.
    assert.deepEqual(size, [1280, 1707]);
    await button(mum, t.locationSave).tap();

    await button(mum, t.shelfSpots.wholePlace).waitFor();
    await drag(mum, [80, 300], [240, 400]);
    await field(mum, t.shelfSpots.namePh).fill('Top');
    await mum.keyboard.press('Enter');
    await button(mum, t.shelfSpots.pickAt('Top')).tap();
    await mum.getByText('Hall › Top').last().waitFor();

    await openPage(mum, '/locations');
    await button(mum, 'Hall').tap();
    await mum.getByRole('button', { name: t.locationsPage.rename }).first().tap();
    await mum.getByRole('button', { name: t.locationsPage.mergeInto }).tap();
    await mum.getByText(t.locationsPage.mergePickTitle).waitFor();
    await mum.getByText('孩子房矮柜').last().tap();
    await button(mum, t.locationsPage.merge).tap();
    // After the merge there is a second photo, and the part named in it has come along. The steps
    // below need both.
    await mum.getByRole('button', { name: t.shelfSpots.photoOf(2, 2) }).waitFor();
    await mum.getByRole('button', { name: /^Top/ }).waitFor();

    const photo = mum.getByRole('button', { name: t.shelfSpots.photoOf(2, 2) });
    await photo.tap();
    await mum.getByText(t.shelfSpots.removePhoto).waitFor();
    const thumb = (await photo.last().boundingBox())!;
    const middle: [number, number] = [thumb.x + thumb.width / 2, thumb.y + thumb.height / 2];
    await drag(mum, middle, middle, 700);
    // Lifting the finger after the long press must not have answered the question.
    await button(mum, t.common.cancel).tap();
    await button(mum, t.common.back).tap();
    await mum.getByText(t.shelfSpots.removePhoto).waitFor({ state: 'detached' });
    const { x, y, width } = (await photo.boundingBox())!;
    // The mouse rests for 600 ms before it moves 240 pixels to the left. Afterwards the spot named
    // Top has to come first, which shows that the photos changed places.
    await mum.mouse.move(x + width - 10, y + 50);
    await mum.mouse.down();
    await mum.waitForTimeout(600);
    await mum.mouse.move(x + width - 250, y + 50, { steps: 10 });
    await mum.mouse.up();
    const spots = mum.getByRole('button', { name: / here$/ });
    await spots.first().filter({ hasText: 'Top' }).waitFor();

    // The last changes, such as the photos' new order, may not be sent yet. A restart sends them.
    await mum.reload();
    await mum.getByRole('button', { name: t.shelfSpots.addPhoto }).waitFor({ state: 'detached' });

    await dad.goto(app.url);
    await giveConsent(dad);
    await signInByCode(dad, 'en', '13800000002');
    await button(dad, '豆包').waitFor();
    await openPage(dad, BOOK);
    await dad.getByText('孩子房矮柜 › Top').last().waitFor();
  } finally {
    for (const { context } of phones) await context.close();
    await app.close();
  }
});
