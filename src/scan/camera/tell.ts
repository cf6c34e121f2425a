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
  if (next) show(page, next, NOTICE_MS);
}

/** One banner at a time. */
function show(page: CameraPage, banner: BannerContent, ms: number): void {
  clearTimeout(page.bannerTimer);
  page.put({ banner });
  page.bannerTimer = setTimeout(() => hideBanner(page), ms);
}

export const showBanner = (
  page: CameraPage,
  text: string,
  ms = BANNER_MS,
  action?: BannerContent['action'],
): void => show(page, { text, action }, ms);

/** Shows news from elsewhere, such as a new badge, once the page's own banner has gone. */
export function relayNotice(page: CameraPage, text: string, isHeard = false): void {
  const notice = { text, isHeard };
  if (page.bannerTimer === undefined) show(page, notice, NOTICE_MS);
  else page.waitingNotices.push(notice);
}

/** Shows why something could not be done, unless the family has changed in the meantime. */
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
