import { useEffect } from 'react';

import { whenIdle } from '@/lib/when-idle';
import { keepApp } from '@/platform/kept-app';
import { laterPages } from '@/platform/page-code';
import { waitForSyncIdle } from '@/sync';

/** Ends when there is time, and no sync brings the family's books. */
const rest = () => new Promise<void>(whenIdle).then(() => waitForSyncIdle());

/** A slow phone takes half a second longer for the first tap on a page whose code hasn't run. */
async function loadPages(): Promise<void> {
  for (const load of laterPages) {
    await rest();
    await load();
  }
}

let hasBegun = false;

/** Bit by bit, a browser gets the other pages, and all that it takes to open the app without a connection. */
export function usePagesAhead(ready: boolean): void {
  useEffect(() => {
    if (!ready || hasBegun) return;
    hasBegun = true;
    void loadPages();
    void keepApp(rest);
  }, [ready]);
}
