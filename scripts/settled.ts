import { type Page, type Request } from 'playwright-core';

const LONGEST_WAIT_MS = 20_000;

/**
 * Must be called before the page opens. The returned function takes a picture of the page once
 * everything has loaded and nothing changes any more.
 */
export function pictures(page: Page): () => Promise<Buffer> {
  const open = new Set<Request>();
  page.on('request', (request) => open.add(request));
  page.on('requestfinished', (request) => open.delete(request));
  page.on('requestfailed', (request) => open.delete(request));

  // Some pages have animations that never end.
  const take = () => page.screenshot({ animations: 'disabled' });
  return async () => {
    const end = Date.now() + LONGEST_WAIT_MS;
    let last = await take();
    for (;;) {
      await page.waitForTimeout(1000);
      const next = await take();
      const isBusy = open.size > 0 || (await page.getByRole('progressbar').count()) > 0;
      if ((!isBusy && next.equals(last)) || Date.now() > end) return next;
      last = next;
    }
  };
}
