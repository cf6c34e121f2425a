import { useEffect, useRef } from 'react';

import { pageAddress } from '@/platform/page-address';
import { isTabRoute } from '@/ui/navigation';
import { openRoute } from '@/ui/open-route';

import { redirectSystemPath } from './incoming-link';

const address = pageAddress();
const route = redirectSystemPath({ path: address });

/** The browser's router takes "/?b=…" for the shelf: the book that it means opens over it. */
export function useStartLink(ready: boolean): void {
  const isDue = useRef(isTabRoute(address) && !isTabRoute(route));
  useEffect(() => {
    if (!ready || !isDue.current) return;
    isDue.current = false;
    openRoute(route);
  }, [ready]);
}
