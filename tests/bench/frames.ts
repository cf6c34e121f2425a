import { type Locator, type Page } from 'playwright-core';

import { getIn, tab } from '../browser/enter';
import { openPhone } from '../browser/open';
import { raise } from '../browser/shelf-page';
import { startApp } from '../browser/start-app';
import { figure, median } from './figure';

/** Makes this machine about as quick as a cheap phone. */
const SLOWED = 4;
const ROUNDS = 9;
/** Two pictures of a screen that shows sixty a second. */
const LONGEST_MS = 34;
const MOTION_MS = 900;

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
  const { x, y, width, height } = (await target.boundingBox())!;
  return () => page.touchscreen.tap(x + width / 2, y + height / 2);
}

function report(name: string, times: number[]): void {
  const typical = median(times);
  const worst = Math.max(...times);
  figure(
    name,
    `a picture at least every ${typical.toFixed(0)} ms, once ${worst.toFixed(0)} ms`,
    typical <= LONGEST_MS,
  );
}

/** What a finger waits for on a slow phone: the next tab, a sheet, a notice. */
export async function benchFrames(): Promise<void> {
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last();
  const slow = await context.newCDPSession(page);
  const setRate = (rate: number) => slow.send('Emulation.setCPUThrottlingRate', { rate });
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    await raise(page);
    await setRate(SLOWED);

    const tabs: number[] = [];
    const sheets: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      for (const name of ['plan', 'logs', 'shelf'] as const)
        tabs.push(await longestFrame(page, await touch(page, tab(page, name))));
      sheets.push(await longestFrame(page, await touch(page, button('Arrange shelf'))));
      await page.keyboard.press('Escape');
      await page.getByRole('dialog').waitFor({ state: 'detached' });
    }
    report('a change of tab', tabs);
    report('a sheet over the shelf', sheets);

    await setRate(1);
    await page.goto(`${app.url}/dev/kit?section=status&lang=en`);
    const notice = await touch(page, button('notice'));
    await setRate(SLOWED);
    const notices: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      notices.push(await longestFrame(page, notice));
      await page.waitForTimeout(4000);
    }
    report('a notice that is typed', notices);
  } finally {
    await context.close();
    await app.close();
  }
}
