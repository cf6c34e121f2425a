import { useEffect } from 'react';

import { whenIdle } from '@/lib/when-idle';
import { laterPages } from '@/platform/page-code';

let next = 0;

/** Whenever there is time, a browser gets one more page: offline there is no other way to them. */
export function usePagesAhead(ready: boolean): void {
  useEffect(() => {
    if (!ready) return;
    let stop = () => {};
    const goOn = () => {
      const load = laterPages[next];
      if (!load) return;
      next += 1;
      stop = whenIdle(() => void load().then(goOn));
    };
    goOn();
    return () => stop();
  }, [ready]);
}
