import { type Href, router } from 'expo-router';
import { CommonActions, type NavigationState } from 'expo-router/react-navigation';

interface Navigation {
  getState: () => Pick<NavigationState, 'index' | 'routes'> | undefined;
  dispatch: (action: ReturnType<typeof CommonActions.setParams> & { source: string }) => void;
}

/** To the book's page below, told what has happened, or to a new one. */
export function returnToBook(
  navigation: Navigation,
  /** The ids that the book goes by. */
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
