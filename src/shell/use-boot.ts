import { useEffect, useState } from 'react';

import { LONGEST_START_MS, useSplashShown } from '@/lib/ready';
import { signal, useSignal } from '@/lib/signal';
import { mendBrowserInput } from '@/platform/browser-input';
import { hideSplash, keepSplash, SPLASH_LINGERS_MS } from '@/platform/splash';
import { preloadBrandLogo, preloadShareBrand } from '@/ui/brand';
import { dropSecondTaps } from '@/ui/drop-second-taps';

const MIN_SPLASH_MS = 1000;

keepSplash();
mendBrowserInput();
dropSecondTaps();
void preloadBrandLogo();
void preloadShareBrand();

const longEnough = signal(false);
setTimeout(() => longEnough.set(true), MIN_SPLASH_MS);

interface Boot {
  /**
   * Counts the covers that hide the app while it starts. After the questions about age and consent,
   * there is a second one.
   */
  turn: number;
  /** The cover has begun to fade. */
  booted: boolean;
  /** The cover has faded away. */
  gone: boolean;
}

/** Kept outside the root layout, which the browser's back button can rebuild without its state. */
const boot = signal<Boot>({ turn: 0, booted: false, gone: false });

const change = (part: Partial<Boot>) => boot.set({ ...boot.get(), ...part });

/** Another cover hides the app while its pages are made. */
export const coverAgain = (): void =>
  boot.set({ turn: boot.get().turn + 1, booted: false, gone: false });

export const markCoverGone = (): void => change({ gone: true });

function end() {
  hideSplash();
  return setTimeout(() => change({ booted: true }), SPLASH_LINGERS_MS);
}

interface Below {
  /** Something is drawn below the cover, even if the page isn't complete yet. */
  shows: boolean;
  /** The app stands on its first page, and the page is drawn. */
  landed: boolean;
}

export function useBoot({ shows, landed }: Below): Boot {
  const now = useSignal(boot);
  const shown = useSplashShown();
  const held = useSignal(longEnough);
  const { turn, booted } = now;
  const [lateTurn, setLateTurn] = useState<number>();
  const isReady = (landed && shown && held) || lateTurn === turn;
  const ends = shows && isReady && !booted;

  useEffect(() => {
    if (!ends) return;
    const timer = end();
    return () => clearTimeout(timer);
  }, [ends]);
  useEffect(() => {
    const timer = setTimeout(() => setLateTurn(turn), LONGEST_START_MS);
    return () => clearTimeout(timer);
  }, [turn]);
  return now;
}
