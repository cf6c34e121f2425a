import { useEffect, useState } from 'react';

import { useSplashShown } from '@/lib/ready';
import { signal, useSignal } from '@/lib/signal';
import { hideSplash, keepSplash, SPLASH_LINGERS_MS } from '@/platform/splash';
import { preloadBrandLogo } from '@/ui/brand';

const MIN_SPLASH_MS = 1000;
/** Whatever has not answered by then, the app shows what it has. */
const FALLBACK_BOOT_MS = 4000;

keepSplash();
void preloadBrandLogo();

const longEnough = signal(false);
setTimeout(() => longEnough.set(true), MIN_SPLASH_MS);

export interface Boot {
  /** Counts the covers: another one hides the app while it is made up for a new user. */
  turn: number;
  /** What lies below the cover can be seen. */
  booted: boolean;
  /** The cover has faded away. */
  gone: boolean;
}

/** `landed`: the app stands on its first page, and the page is drawn. */
export function useBoot(landed: boolean) {
  const [boot, setBoot] = useState<Boot>({ turn: 0, booted: false, gone: false });
  const shown = useSplashShown();
  const held = useSignal(longEnough);
  const { turn, booted } = boot;
  const ends = landed && shown && held && !booted;

  const end = () => {
    hideSplash();
    return setTimeout(() => setBoot((now) => ({ ...now, booted: true })), SPLASH_LINGERS_MS);
  };
  useEffect(() => {
    if (!ends) return;
    const timer = end();
    return () => clearTimeout(timer);
  }, [ends]);
  useEffect(() => {
    const timer = setTimeout(end, FALLBACK_BOOT_MS);
    return () => clearTimeout(timer);
  }, [turn]);

  return {
    ...boot,
    onGone: () => setBoot((now) => ({ ...now, gone: true })),
    coverAgain: () => setBoot({ turn: turn + 1, booted: false, gone: false }),
  };
}
