import { useEffect } from 'react';

import { whenIdle } from '@/lib/when-idle';
import { fetchBadgePictures } from '@/milestones/badge-image';
import { laterPages } from '@/platform/page-code';
import { waitForSyncIdle } from '@/sync';

/** What a browser lacks offline: pages, and the pictures of badges. */
const later = [...laterPages, fetchBadgePictures];
let next = 0;

/** Whenever there is time, and no sync brings the family's books, a browser gets one more of them. */
export function usePagesAhead(ready: boolean): void {
  useEffect(() => {
    if (!ready) return;
    let stop = () => {};
    const goOn = () => {
      const load = later[next];
      if (!load) return;
      next += 1;
      stop = whenIdle(() => void waitForSyncIdle().then(load).then(goOn));
    };
    goOn();
    return () => stop();
  }, [ready]);
}
