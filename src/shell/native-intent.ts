import { router } from 'expo-router';

import { backToTabs, isTabRoute } from '@/ui/navigation';
import { readStack } from '@/ui/stack';

import { redirectSystemPath as routeOf } from './incoming-link';

/** The route in a link of one of the app's own schemes. */
const routeIn = (link: string) => link.replace(/^(?:quarlo|wrenfold):\/*/i, '/');

/** The phone's router asks where a link leads; none when it has been followed already. */
export function redirectSystemPath({ path }: { path: string }): string | null {
  const route = routeOf({ path });
  // A link to the tabs goes back to those that are there.
  const tab = routeIn(route);
  if (!isTabRoute(tab) || !readStack()) return route;
  backToTabs(router, tab);
  return null;
}
