import { useEffect, useState } from 'react';

import { onAppActive } from './app-state';

const REST_AFTER_MS = 5 * 60_000;
const SIGNS_OF_LIFE = ['pointerdown', 'keydown', 'visibilitychange'];

/**
 * Browsers keep the screen on as long as a camera's picture moves. A phone that was put down with
 * the camera open would not lock until its battery is empty. So after five minutes without a touch
 * or a new code, the picture has to rest until somebody is there again.
 */
export function useCameraRest() {
  const [rests, setRests] = useState(false);
  // The last book may stay under the camera, so a code only counts when it is read for the first time.
  const [codes, setCodes] = useState<ReadonlySet<string>>(new Set());
  useEffect(() => {
    if (rests) return onAppActive((active) => active && setRests(false));
    let timer: ReturnType<typeof setTimeout>;
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(() => setRests(true), REST_AFTER_MS);
    };
    wait();
    for (const sign of SIGNS_OF_LIFE) document.addEventListener(sign, wait, true);
    return () => {
      clearTimeout(timer);
      for (const sign of SIGNS_OF_LIFE) document.removeEventListener(sign, wait, true);
    };
  }, [rests, codes]);
  return {
    rests,
    wake: () => setRests(false),
    noteCode: (code: string) =>
      setCodes((before) => (before.has(code) ? before : new Set(before).add(code))),
  };
}
