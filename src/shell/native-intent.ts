import { router } from 'expo-router';

import { backToTabs, isTabRoute } from '@/ui/navigation';
import { readStack } from '@/ui/stack';

import { redirectSystemPath as routeOf, routeIn } from './incoming-link';
import { keepLink } from './use-start-link';

/** The phone's router asks where a link leads; none when it has been followed already. */
export function redirectSystemPath({ path }: { path: string }): string | null {
  const route = routeOf({ path });
  const page = routeIn(route);
  void keepLink(page);
  // A link to the tabs goes back to those that are there.
  if (!isTabRoute(page) || !readStack()) return route;
  backToTabs(router, page);
  return null;
}
