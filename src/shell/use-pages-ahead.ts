import { useEffect } from 'react';

import { whenIdle } from '@/lib/when-idle';
import { keepApp } from '@/platform/kept-app';
import { laterPages } from '@/platform/page-code';
import { waitForSyncIdle } from '@/sync';

/** Waits until the app has nothing else to do and no sync is running. */
const rest = () => new Promise<void>(whenIdle).then(() => waitForSyncIdle());

/**
 * Loads and runs the code of the other pages before the user opens them. Otherwise a browser on a
 * slow phone would take half a second longer to open each of them for the first time.
 */
async function loadPages(): Promise<void> {
  for (const load of laterPages) {
    await rest();
    await load();
  }
}

let hasBegun = false;

/**
 * Once the first page is ready, a browser loads the others bit by bit, and stores all that it takes
 * to open the app without a connection.
 */
export function usePagesAhead(ready: boolean): void {
  useEffect(() => {
    if (!ready || hasBegun) return;
    hasBegun = true;
    void loadPages();
    void keepApp(rest);
  }, [ready]);
}
