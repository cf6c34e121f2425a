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
  /** The folder where the browser stores its data, so that another start can go on from there. */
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

/** If a second tap follows sooner than this, the app may ignore it as a mistake. */
const BETWEEN_TAPS_MS = 500;
const tapped = new WeakMap<Page, number>();
let isCalm = false;

/** Playwright is quicker than any finger. This makes it leave some time between two taps. */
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
    // Scrollbars are shown, as on a computer.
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
