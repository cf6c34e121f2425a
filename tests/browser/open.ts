import {
  type BrowserContext,
  chromium as playwright,
  type Locator,
  type Page,
} from 'playwright-core';

import { chromium } from '../../scripts/chromium';

export interface View {
  lang?: 'zh' | 'en';
  scheme?: 'light' | 'dark';
  width?: number;
  height?: number;
  /** Keeps what the browser stores, so that the next start goes on from here. */
  profile?: string;
  args?: string[];
}

const QUIET = [
  '--disable-quic',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
];

/** Quicker taps are taken for double ones, which nobody means. */
const BETWEEN_TAPS_MS = 500;
const tapped = new WeakMap<Page, number>();
let isCalm = false;

/** Playwright is quicker than any finger: from now on it leaves the time between taps that people do. */
function calmDown(page: Page): void {
  if (isCalm) return;
  isCalm = true;
  const locators = Object.getPrototypeOf(page.locator('body')) as Locator;
  const { tap } = locators;
  locators.tap = async function (this: Locator, options) {
    const on = this.page();
    const left = (tapped.get(on) ?? 0) + BETWEEN_TAPS_MS - Date.now();
    if (left > 0 && !options?.trial) await on.waitForTimeout(left);
    await tap.call(this, options);
    if (!options?.trial) tapped.set(on, Date.now());
  };
}

/** A browser of a phone's size and language, as a family member would hold it. */
export async function openPhone({
  lang = 'en',
  scheme = 'light',
  width = 390,
  height = 844,
  profile = '',
  args = [],
}: View = {}): Promise<{ context: BrowserContext; page: Page }> {
  const context = await playwright.launchPersistentContext(profile, {
    executablePath: chromium(),
    args: [...QUIET, ...args],
    // A computer shows them.
    ignoreDefaultArgs: ['--hide-scrollbars'],
    viewport: { width, height },
    deviceScaleFactor: 2,
    hasTouch: true,
    colorScheme: scheme,
    locale: lang === 'zh' ? 'zh-CN' : 'en-US',
  });
  const page = context.pages()[0] ?? (await context.newPage());
  calmDown(page);
  return { context, page };
}
