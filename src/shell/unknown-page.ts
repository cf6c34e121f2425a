import { type Href, router } from 'expo-router';
import { useEffect } from 'react';

import { pageAddress } from '@/platform/page-address';
import { backToTabs, isTabRoute } from '@/ui/navigation';

import { redirectSystemPath } from './incoming-link';

/**
 * The browser's router takes links as they stand, and ends here with those of the web site. What
 * leads nowhere else leads home.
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
