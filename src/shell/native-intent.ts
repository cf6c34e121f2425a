import { isTabRoute } from '@/ui/navigation';
import { openRoute } from '@/ui/open-route';
import { isSheetPage } from '@/ui/sheet-pages';
import { readStack } from '@/ui/stack';

import { redirectSystemPath as routeOf, routeIn } from './incoming-link';
import { keepLink } from './use-start-link';

/**
 * The router calls this for each link that the phone hands it, and opens the returned route. Null
 * if this function has opened the link's page itself.
 */
export function redirectSystemPath({ path }: { path: string }): string | null {
  const route = routeOf({ path });
  const page = routeIn(route);
  void keepLink(page);
  const stack = readStack();
  // The router would open the tabs a second time, and any other page over a sheet that was left
  // open. That page would then have no capsule.
  if (!stack || !(isTabRoute(page) || stack.routes.some(isSheetPage))) return route;
  openRoute(page);
  return null;
}
