import { type Href, router } from 'expo-router';
import { CommonActions, type NavigationState } from 'expo-router/react-navigation';

interface Navigation {
  getState: () => Pick<NavigationState, 'index' | 'routes'> | undefined;
  dispatch: (action: ReturnType<typeof CommonActions.setParams> & { source: string }) => void;
}

/** Goes back to the book's page if it lies right below, or opens a new one. Both get `params`. */
export function returnToBook(
  navigation: Navigation,
  /** The ids that the book may be open under; the present one comes first. */
  ids: string[],
  params: Record<string, string>,
): void {
  const { index = 0, routes = [] } = navigation.getState() ?? {};
  const below = routes[index - 1];
  const { id } = (below?.params ?? {}) as { id?: string };
  if (below?.name === 'book/[id]' && id && ids.includes(id)) {
    navigation.dispatch({ ...CommonActions.setParams(params), source: below.key });
    router.back();
    return;
  }
  router.replace({ pathname: '/book/[id]', params: { id: ids[0]!, ...params } } as Href);
}
