import { errorText, isQuotaRefusal } from '@/api/errors';
import { ScopeLeft } from '@/lib/scope';
import { feelWarning } from '@/platform/haptics';
import { noteUnsaved } from '@/store/unsaved';

import { type CameraPage } from './camera-page';
import { type BannerContent } from './scan-banner';

const BANNER_MS = 2500;
const NOTICE_MS = 2600;

export function hideBanner(page: CameraPage): void {
  clearTimeout(page.bannerTimer);
  page.bannerTimer = undefined;
  page.put({ banner: null });
  const next = page.waitingNotices.shift();
  if (next !== undefined) relayNotice(page, next);
}

/** One banner at a time. */
export function showBanner(
  page: CameraPage,
  text: string,
  ms = BANNER_MS,
  action?: BannerContent['action'],
): void {
  clearTimeout(page.bannerTimer);
  page.put({ banner: { text, action } });
  page.bannerTimer = setTimeout(() => hideBanner(page), ms);
}

/** Says what has happened elsewhere, such as a badge, once nobody reads about the scanned book. */
export function relayNotice(page: CameraPage, title: string): void {
  if (page.bannerTimer === undefined) showBanner(page, title, NOTICE_MS);
  else page.waitingNotices.push(title);
}

/** Why something could not be done. After a change of family nobody has to hear of it. */
export function tellFailure(page: CameraPage, error: unknown, ms?: number): void {
  if (error instanceof ScopeLeft) return;
  noteUnsaved();
  if (isQuotaRefusal(error)) feelWarning();
  showBanner(page, errorText(error), ms);
}

/** Covers the page while something is waited for. */
export async function whileBusy<T>(page: CameraPage, label: string, work: Promise<T>): Promise<T> {
  page.put({ busy: label });
  try {
    return await work;
  } finally {
    page.put({ busy: null });
  }
}
