import { type Href, router } from 'expo-router';
import { useEffect } from 'react';

import { pageAddress } from '@/platform/page-address';
import { backToTabs, isTabRoute } from '@/ui/navigation';

import { redirectSystemPath } from './incoming-link';

/**
 * In a browser, links that aren't the address of a page end here. This opens the page that such a
 * link means, or else the tabs.
 */
export function UnknownPage() {
  useEffect(() => {
    const address = pageAddress();
    const route = redirectSystemPath({ path: address });
    if (route === address || isTabRoute(route)) backToTabs(router);
    else router.replace(route as Href);
  }, []);
  return null;
}
