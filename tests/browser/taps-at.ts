import { type Locator } from 'playwright-core';

/**
 * Taps on the place where something stands now. Each carries its own time, in milliseconds after the
 * first: on a busy machine the second of two quick ones would come too late to be one.
 */
export async function tapsAt(target: Locator): Promise<(ms: number) => Promise<void>> {
  const page = target.page();
  const phone = await page.context().newCDPSession(page);
  // What is being drawn stands nowhere yet.
  await target.waitFor();
  const { x, y, width, height } = (await target.boundingBox())!;
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
  const start = Date.now();
  return async (ms) => {
    const timestamp = (start + ms) / 1000;
    await phone.send('Input.dispatchTouchEvent', { type: 'touchStart', timestamp, touchPoints });
    await phone.send('Input.dispatchTouchEvent', {
      type: 'touchEnd',
      timestamp,
      touchPoints: [],
    });
  };
}
