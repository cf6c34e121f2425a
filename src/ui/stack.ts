import { type useNavigationContainerRef } from 'expo-router';

type Container = ReturnType<typeof useNavigationContainerRef>;

/** One page of the root stack; the key tells two pushes of the same page apart. */
export interface StackRoute {
  key: string;
  /** The path of its route file, such as `book/[id]`. */
  name: string;
  params?: object;
}

/** The pages that lie on one another, bottom first. */
export interface Stack {
  routes: StackRoute[];
  focused: StackRoute;
}

let container: Container | null = null;

/** The container comes from a hook, so a component that is always there has to pass it in. */
export const setStackContainer = (of: Container): void => void (container = of);

const isStackRoute = (route: Partial<StackRoute>): route is StackRoute =>
  !!route.key && !!route.name;

/** Null while there is no navigator yet. */
export function readStack(): Stack | null {
  if (!container?.isReady()) return null;
  const root = container.getRootState();
  const outer = root?.routes[root.index];
  // The router may put the root layout around the stack, as a page of its own.
  const state = outer?.name === '__root' ? outer.state : root;
  const routes = state?.routes.filter(isStackRoute) ?? [];
  if (routes.length === 0 || routes.length !== state?.routes.length) return null;
  return { routes, focused: routes[state.index ?? routes.length - 1] ?? routes[0] };
}
