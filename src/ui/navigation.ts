import { type Href, type ImperativeRouter } from 'expo-router';

import { readStack, type StackRoute } from './stack';

type Router = Pick<
  ImperativeRouter,
  'canDismiss' | 'dismissAll' | 'dismissTo' | 'navigate' | 'push' | 'replace'
>;

/** Closes all pages, and opens `path` as the only one. */
export function resetTo(router: Router, path: string): void {
  if (router.canDismiss()) router.dismissAll();
  router.replace(path as Href);
}

/** Goes back to the tabs below all other pages, and shows the one that `target` names. */
export function backToTabs(router: Router, target = '/(tabs)'): void {
  if (readStack()?.focused.name === '(tabs)') router.navigate(target as Href);
  else router.dismissTo(target as Href);
}

/** Closes everything above the first page, such as sheets, and opens the page at `path`. */
export function leaveSheetsTo(router: Router, path: string): void {
  if (router.canDismiss()) router.dismissAll();
  router.push(path as Href);
}

const TABS = new Set(['/', '/plan', '/logs', '/settings']);

/** Whether a route leads to one of the tabs. It may begin with `/(tabs)` or leave that out. */
export const isTabRoute = (route: string): boolean =>
  TABS.has(route.replace(/[?#].*$/, '').replace(/^\/\(tabs\)/, '') || '/');

type Page = Pick<StackRoute, 'name' | 'params'>;

const paramsOf = ({ params = {} }: Page) => params as Record<string, unknown>;

/**
 * Whether both are the same page. For a page about one thing, such as a book, only its id counts,
 * and not what else stands in the address.
 */
export function isSamePage(first: Page, second: Page): boolean {
  if (first.name !== second.name) return false;
  const [one, other] = [paramsOf(first), paramsOf(second)];
  const dynamic = [...first.name.matchAll(/\[(?:\.{3})?(.+?)\]/g)].map(([, name]) => name!);
  if (dynamic.length > 0) return dynamic.every((name) => String(one[name]) === String(other[name]));
  return Object.keys({ ...one, ...other }).every((name) => one[name] === other[name]);
}

/**
 * Leaves out the pages right below the top one that show the same as it. Returns the very same list
 * if there are none.
 */
export function withoutSamePageBelow<T extends Page>(routes: T[]): T[] {
  const top = routes.at(-1);
  if (!top) return routes;
  let below = routes.length - 1;
  while (below > 0 && isSamePage(routes[below - 1]!, top)) below -= 1;
  return below === routes.length - 1 ? routes : [...routes.slice(0, below), top];
}

interface StackState {
  index: number;
  routes: StackRoute[];
}

export interface StackNavigation {
  getState: () => StackState | undefined;
  reset: (state: StackState) => void;
}

/** After a page has opened over one just like it, only the new one stays. */
export function dropSamePageBelow(navigation: StackNavigation, routeKey: string): void {
  const state = navigation.getState();
  if (!state || state.index !== state.routes.length - 1) return;
  if (state.routes[state.index]?.key !== routeKey) return;
  const routes = withoutSamePageBelow(state.routes);
  if (routes !== state.routes) navigation.reset({ ...state, routes, index: routes.length - 1 });
}
