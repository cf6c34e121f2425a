import { router } from 'expo-router';

import { backToTabs, isTabRoute } from '@/ui/navigation';
import { readStack } from '@/ui/stack';

import { redirectSystemPath as routeOf, routeIn } from './incoming-link';
import { keepLink } from './use-start-link';

/**
 * The router calls this for each link that the phone hands it, and opens the returned route. Null
 * if this function has opened the link's tab itself.
 */
export function redirectSystemPath({ path }: { path: string }): string | null {
  const route = routeOf({ path });
  const page = routeIn(route);
  void keepLink(page);
  // A link to a tab goes back to the open tabs. The router would open them a second time.
  if (!isTabRoute(page) || !readStack()) return route;
  backToTabs(router, page);
  return null;
}
