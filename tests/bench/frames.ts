import { type Locator, type Page } from 'playwright-core';

import { getIn, tab } from '../browser/enter';
import { openPhone } from '../browser/open';
import { raise } from '../browser/shelf-page';
import { startApp } from '../browser/start-app';
import { compareTimes } from './figure';

/** Makes this machine about as quick as a cheap phone. */
const SLOWED = 4;
const ROUNDS = 9;
const MOTION_MS = 900;
const TABS = ['plan', 'logs', 'shelf'] as const;

/** The longest time without a new picture after a tap. */
async function longestFrame(page: Page, tap: () => Promise<void>): Promise<number> {
  const frames = page.evaluate(async (ms) => {
    const start = performance.now();
    let longest = 0;
    for (let last = await new Promise<number>(requestAnimationFrame); last - start < ms;) {
      const now = await new Promise<number>(requestAnimationFrame);
      longest = Math.max(longest, now - last);
      last = now;
    }
    return longest;
  }, MOTION_MS);
  await page.waitForTimeout(100);
  await tap();
  return frames;
}

/** A plain touch: Playwright's own tap runs code in the page, which would count too. */
async function touch(page: Page, target: Locator): Promise<() => Promise<void>> {
  await target.tap({ trial: true });
  const { x, y, width, height } = (await target.boundingBox())!;
  return () => page.touchscreen.tap(x + width / 2, y + height / 2);
}

/**
 * A copy of what the page shows, without the app. At a touch, the browser draws all of it again.
 */
async function copyOf(page: Page): Promise<Page> {
  const looks = await page.evaluate(() => {
    const rules = [...document.styleSheets].flatMap(({ cssRules }) => [...cssRules]);
    const style = rules.map(({ cssText }) => cssText).join('');
    return {
      head: `<base href="${location.origin}"><style>${style}`,
      body: document.body.innerHTML,
    };
  });
  const copy = await page.context().newPage();
  await copy.evaluate(({ head, body }) => {
    document.head.innerHTML = head;
    document.body.innerHTML = body;
    addEventListener('touchend', () => {
      document.body.innerHTML = body;
    });
  }, looks);
  return copy;
}

/** What a finger waits for on a slow phone: the next tab, a sheet, a notice. */
export async function benchFrames(): Promise<void> {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last();
  const slowDown = async (slowed: Page) =>
    (await context.newCDPSession(slowed)).send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await raise(page);
    for (const name of TABS) {
      await tab(page, name).tap();
      await page.waitForTimeout(MOTION_MS);
    }
    const copy = await copyOf(page);
    await slowDown(page);
    await slowDown(copy);

    // How long it takes to draw a whole page. All other times are compared with this.
    const whole: number[] = [];
    const tabs: number[] = [];
    const sheets: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      await copy.bringToFront();
      whole.push(await longestFrame(copy, () => copy.touchscreen.tap(1, 1)));
      await page.bringToFront();
      for (const name of TABS)
        tabs.push(await longestFrame(page, await touch(page, tab(page, name))));
      sheets.push(await longestFrame(page, await touch(page, button('Arrange shelf'))));
      // The browser is so slow that the sheet may still be on its way, and would miss the key.
      const sheet = page.getByRole('dialog', { name: 'Arrange shelf' });
      await sheet.waitFor();
      await page.keyboard.press('Escape');
      await sheet.waitFor({ state: 'detached' });
    }
    compareTimes('a change of tab', tabs, whole, 0.7);
    compareTimes('a sheet over the shelf', sheets, whole, 0.4);

    await page.goto(`${app.url}/dev/kit?section=status&lang=en`);
    const notice = await touch(page, button('notice'));
    const notices: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      notices.push(await longestFrame(page, notice));
      await page.waitForTimeout(4000);
    }
    compareTimes('a notice that is typed', notices, whole, 0.4);
  } finally {
    await context.close();
    await app.close();
  }
}
