import { test } from 'node:test';

import { type FileChooser, type Page } from 'playwright-core';

import { strings } from '@/strings';

import { idOf } from '../../service/catalogue/books';
import { button, getIn, openPage } from './enter';
import { openPhone } from './open';
import { startApp } from './start-app';

const t = strings('en');
const PHOTO = 'service/catalogue/covers/moss.webp';

/**
 * Safari ignores a click on a file input, unless it comes while a tap is handled, or in a timer that
 * was set then. A timer set by another timer doesn't count.
 */
const SAFARI = `{
  let inTimer = false;
  const isTap = () => inTimer || (event?.type === 'click' && event.isTrusted);
  const later = setTimeout;
  window.setTimeout = (act, ms = 0, ...values) => {
    const counts = !inTimer && isTap() && ms <= 1000;
    return later(() => {
      inTimer = counts;
      act(...values);
      inTimer = false;
    }, ms);
  };
  const { click, dispatchEvent } = HTMLInputElement.prototype;
  const isIgnored = (input) => input.type === 'file' && !isTap();
  HTMLInputElement.prototype.click = function () {
    if (!isIgnored(this)) click.call(this);
  };
  HTMLInputElement.prototype.dispatchEvent = function (event) {
    return event.type === 'click' && isIgnored(this) ? true : dispatchEvent.call(this, event);
  };
}`;
const SAFARI_15 = `${SAFARI}
  delete HTMLInputElement.prototype.showPicker;
  delete HTMLElement.prototype.popover;
  delete Array.fromAsync;
`;
const SAFARI_16 = `${SAFARI}
  delete HTMLElement.prototype.popover;
`;

/** Opens the browser's dialog for the book's new cover. */
const chooseCover = async (page: Page): Promise<FileChooser> => {
  await button(page, t.menuMore).tap();
  await button(page, t.menuChangeCover).tap();
  const dialog = page.waitForEvent('filechooser');
  await button(page, t.coverLibrary).tap();
  return dialog;
};

for (const { name, rules, close, isSlow } of [
  {
    name: 'Safari',
    rules: SAFARI_16,
    close: (_: Page, dialog: FileChooser) => dialog.setFiles([]),
    // An iPhone converts the chosen photo first, and the user may tap on the page meanwhile.
    isSlow: true,
  },
  {
    name: 'Safari 15',
    rules: SAFARI_15,
    // This browser doesn't tell that the dialog was closed, so the cropper still waits for a photo.
    close: (page: Page) => button(page, t.common.cancel).tap(),
  },
]) {
  test(`${name} lets a family choose a photo in a sheet, also after changing their mind`, async () => {
    const app = await startApp({ sample: true });
    const { context, page } = await openPhone();
    try {
      await page.addInitScript(rules);
      await page.goto(app.url);
      await getIn(page, 'parent');
      await button(page, '豆包').waitFor();
      await openPage(page, `/book/${idOf('adun-letter')}`);
      const cropper = page.getByRole('heading', { name: t.coverCrop.titleFree });

      await close(page, await chooseCover(page));
      await cropper.waitFor({ state: 'detached' });

      const dialog = await chooseCover(page);
      if (isSlow) await cropper.tap();
      await dialog.setFiles(PHOTO);
      await cropper.waitFor();
      await button(page, t.coverCrop.reset).waitFor();
    } finally {
      await context.close();
      await app.close();
    }
  });
}
