import { type Locator } from 'playwright-core';

/**
 * Returns a function that taps on the place where the target stands now. Each tap claims to be made
 * `ms` milliseconds after this call, since on a busy machine the second of two quick taps would
 * really come too late.
 */
export async function tapsAt(target: Locator): Promise<(ms: number) => Promise<void>> {
  const page = target.page();
  const phone = await page.context().newCDPSession(page);
  // Before it is drawn, the target has no place.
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
