import { router } from 'expo-router';

import { type StackNavigation, withoutSamePageBelow } from '@/ui/navigation';

import { type Visit } from './visit';

type Route = NonNullable<ReturnType<StackNavigation['getState']>>['routes'][number];

/** What stays in the stack once a scan has led to another page. */
function withoutScan(routes: Route[], replacedBook: string | null): Route[] {
  const rest = routes.filter(({ name }) => name !== 'scan');
  const below = rest.at(-2);
  const bookId = (below?.params as { id?: string } | undefined)?.id;
  const isReplaced = replacedBook && below?.name === 'book/[id]' && bookId === replacedBook;
  return withoutSamePageBelow(isReplaced ? rest.filter((route) => route !== below) : rest);
}

/** The scan has led to another page: going back from there leads to where the user scanned from. */
export function leaveStack(visit: Visit, navigation: StackNavigation): void {
  if (visit.focused) {
    if (router.canGoBack()) router.back();
    return;
  }
  const state = navigation.getState();
  if (!state?.routes.some(({ name }) => name === 'scan')) return;
  const routes = withoutScan(state.routes, visit.replacedBook);
  if (routes.length > 0) navigation.reset({ ...state, routes, index: routes.length - 1 });
}
