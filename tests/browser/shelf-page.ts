import { type Page } from 'playwright-core';

import { strings } from '@/strings';

import { button } from './enter';

const t = strings('en');

/** Moves a finger; the speed is that of somebody in no hurry. */
export async function drag(
  page: Page,
  fromX: number,
  fromY: number,
  toY: number,
  toX = fromX,
): Promise<void> {
  const phone = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', part?: number) =>
    phone.send('Input.dispatchTouchEvent', {
      type,
      touchPoints:
        part === undefined
          ? []
          : [{ x: fromX + (toX - fromX) * part, y: fromY + (toY - fromY) * part }],
    });
  await touch('touchStart', 0);
  for (let step = 1; step <= 10; step += 1) await touch('touchMove', step / 10);
  await touch('touchEnd');
}

export const books = (page: Page) => page.getByRole('textbox', { name: t.home.search });

/** From the first page to the books. */
export async function raise(page: Page): Promise<void> {
  // The splash takes every touch, so this waits until it is gone.
  await button(page, '豆包').tap({ trial: true });
  // A busy machine can swallow a swipe; a person would swipe again.
  for (let left = 3; left > 0; left -= 1) {
    await drag(page, 190, 500, 250);
    const timeout = left > 1 ? 8000 : undefined;
    const seen = books(page).waitFor({ timeout });
    if (
      await (left > 1
        ? seen.then(
            () => true,
            () => false,
          )
        : seen.then(() => true))
    )
      return;
  }
}

export const subTab = (page: Page, name: RegExp) => page.getByRole('tab', { name });

/** How many books stand on the shelf, and how many are away. */
export async function countBooks(page: Page): Promise<[shelved: number, away: number]> {
  const count = async (name: RegExp) =>
    Number((await subTab(page, name).textContent())!.replace(/\D/g, ''));
  return [await count(/^Shelf/), await count(/^Not on/)];
}
