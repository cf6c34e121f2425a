import { errorText, isQuotaRefusal } from '@/api/errors';
import { ScopeLeft } from '@/lib/scope';
import { ask, type DialogButton } from '@/platform/dialog';
import { feelLightImpact, feelWarning } from '@/platform/haptics';
import { randomUuid } from '@/platform/random';
import { currentStrings } from '@/strings';

import { type BannerContent } from '../camera/scan-banner';
import { type Visit } from './visit';

const BANNER_MS = 2500;
const POP_MS = 1500;
const MOST_POPS = 6;

export function hideBanner(visit: Visit): void {
  clearTimeout(visit.bannerTimer);
  visit.put({ banner: null });
}

export function showBanner(
  visit: Visit,
  text: string,
  ms = BANNER_MS,
  action?: BannerContent['action'],
): void {
  clearTimeout(visit.bannerTimer);
  visit.put({ banner: { text, action } });
  visit.bannerTimer = setTimeout(() => hideBanner(visit), ms);
}

/** Why something could not be done. After a change of family nobody has to hear of it. */
export function tellFailure(visit: Visit, error: unknown): void {
  if (error instanceof ScopeLeft) return;
  if (isQuotaRefusal(error)) feelWarning();
  showBanner(visit, errorText(error));
}

/** Covers the page while something is waited for. */
export async function whileBusy<T>(visit: Visit, label: string, work: Promise<T>): Promise<T> {
  visit.put({ busy: label });
  try {
    return await work;
  } finally {
    visit.put({ busy: null });
  }
}

/** Asks in a system alert; nothing is scanned meanwhile. */
export async function askGuarded<Answer extends string>(
  visit: Visit,
  title: string,
  text: string,
  buttons?: DialogButton<Answer>[],
): Promise<Answer | null> {
  visit.isAsking = true;
  const ok = [{ label: currentStrings().common.ok, answer: 'ok' as Answer }];
  return ask({ title, text, buttons: buttons ?? ok }).finally(() => (visit.isAsking = false));
}

/** A book has come onto the shelf. */
export function celebrateAdd(visit: Visit, title: string): void {
  feelLightImpact();
  const pop = { id: randomUuid(), title, dx: Math.round((Math.random() - 0.5) * 130) };
  visit.put({ pops: [...visit.get().pops, pop].slice(-MOST_POPS) });
  const leave = () => visit.put({ pops: visit.get().pops.filter((other) => other !== pop) });
  setTimeout(leave, POP_MS);
}
