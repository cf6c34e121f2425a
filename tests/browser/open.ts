import { type BrowserContext, chromium as playwright, type Page } from 'playwright-core';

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
    viewport: { width, height },
    deviceScaleFactor: 2,
    hasTouch: true,
    colorScheme: scheme,
    locale: lang === 'zh' ? 'zh-CN' : 'en-US',
  });
  return { context, page: context.pages()[0] ?? (await context.newPage()) };
}
