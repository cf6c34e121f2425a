import { useIsFocused, withLayoutContext } from 'expo-router';
import {
  CommonActions,
  createNavigatorFactory,
  TabRouter,
  useNavigationBuilder,
} from 'expo-router/react-navigation';
import {
  memo,
  type ReactElement,
  type ReactNode,
  startTransition,
  useEffect,
  useState,
} from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';

import { yieldNotices } from '@/capsule';
import { noteShelfTabPlace } from '@/home/decor/host';
import { useHomeReady } from '@/lib/ready';
import { useHandler } from '@/lib/use-handler';
import { whenDrawn } from '@/lib/when-drawn';
import { whenIdle } from '@/lib/when-idle';
import { clipped, ownLayer } from '@/platform/browser-styles';
import { useOutOfReach } from '@/platform/out-of-reach';
import { useSwipeTabs } from '@/ui/swipes';
import { type TabPlace, useTabSlide } from '@/ui/tab-slide';
import { useColors } from '@/ui/theme';

import { TabBlurTarget } from './blur-targets';
import { FloatingTabBar, type TabBarProps } from './floating-tab-bar';
import { TABS } from './tab-list';

interface TabNavigatorProps {
  id?: string;
  children: ReactNode;
}

/** The pages of the tabs side by side; once drawn, they stay. */
function TabNavigator(props: TabNavigatorProps) {
  const { state, descriptors, navigation, NavigationContent } = useNavigationBuilder(
    TabRouter,
    props,
  );
  const { routes } = state;
  const [index, goTo] = useQuickIndex(state, (name) =>
    navigation.dispatch({ ...CommonActions.navigate(name), target: state.key }),
  );
  const navigateToTab = useHandler((key: string) => {
    yieldNotices();
    goTo(routes.findIndex((route) => route.key === key));
  });
  const goBeside = (step: number) => () => {
    const at = TABS.findIndex(({ name }) => name === routes[index]!.name);
    const beside = routes.find(({ name }) => name === TABS[at + step]?.name);
    if (beside) navigateToTab(beside.key);
  };
  const drawn = useDrawnAhead(routes.length);
  const swipes = useSwipeTabs({ onNext: goBeside(1), onPrev: goBeside(-1) });

  return (
    <NavigationContent>
      <TabPages
        routes={routes}
        index={index}
        drawn={drawn}
        pages={descriptors}
        swipes={swipes}
        emitter={navigation as TabBarProps['emitter']}
        navigateToTab={navigateToTab}
      />
    </NavigationContent>
  );
}

interface TabPagesProps extends TabBarProps {
  drawn: number;
  pages: Record<string, { render: () => ReactElement }>;
  swipes: object;
}

/**
 * Whether the tabs can stay as they are drawn. Only these properties tell: the others can be new
 * objects at each change, even if nothing in them is different.
 */
const isSame = (before: TabPagesProps, now: TabPagesProps) =>
  before.index === now.index &&
  before.drawn === now.drawn &&
  before.routes.length === now.routes.length &&
  before.routes.every((route, at) => route === now.routes[at]);

const TabPages = memo(
  ({ drawn, pages, swipes, ...bar }: TabPagesProps) => (
    <View style={s.fill} {...swipes}>
      <View style={s.scenes}>
        {bar.routes.map((route, at) => (
          <TabScene
            key={route.key}
            route={route}
            place={Math.sign(at - bar.index) as TabPlace}
            isDue={at < drawn}
            draw={pages[route.key]!.render}
          />
        ))}
      </View>
      <FloatingTabBar {...bar} />
    </View>
  ),
  isSame,
);
TabPages.displayName = 'TabPages';

interface TabsAt {
  index: number;
  routes: { name: string }[];
}

/** The tab in front. It changes at once after a tap, and the router, which is slower, follows. */
function useQuickIndex(state: TabsAt, tell: (name: string) => void) {
  const [ahead, setAhead] = useState<{ of: TabsAt; index: number }>();
  const isAhead = ahead?.of === state;
  // Forgets the tap once the router has followed. Otherwise the tap would take effect again when
  // the browser's back button brings back the same `state`.
  if (ahead && !isAhead) setAhead(undefined);
  const index = isAhead ? ahead.index : state.index;
  const latest = useHandler(() => tell(state.routes[index]!.name));
  // A quick tap may have opened a page over the tabs by now. The router would close it to get to
  // the tab, so it hears of the tab when the user comes back.
  const mayTell = useIsFocused() && isAhead;
  useEffect(() => (mayTell ? whenDrawn(latest) : undefined), [mayTell, index, latest]);
  // The tabs move only after the browser has dealt with the tap itself. React's `startTransition`
  // would make them wait while the capsule types its new label, letter by letter.
  const goTo = (to: number) => void setTimeout(() => setAhead({ of: state, index: to }), 0);
  return [index, goTo] as const;
}

/** How many tabs are drawn before the user goes there: another one whenever the app has time. */
function useDrawnAhead(tabs: number): number {
  const homeReady = useHomeReady();
  const [count, setCount] = useState(0);
  useEffect(() => {
    if (!homeReady || count === tabs) return;
    return whenIdle(() => startTransition(() => setCount(count + 1)));
  }, [homeReady, count, tabs]);
  return count;
}

interface TabSceneProps {
  route: { name: string; key: string };
  place: TabPlace;
  isDue: boolean;
  draw: () => ReactElement;
}

function TabScene({ route, place, isDue, draw }: TabSceneProps) {
  const { ground } = useColors();
  const slide = useTabSlide(place);
  const reach = useOutOfReach(place !== 0);
  // Keeps the drawn page. Otherwise the navigator would draw all tabs again at each change of tab.
  const [page, setPage] = useState<{ of: object; element: ReactElement }>();
  if (page ? page.of !== route : isDue || place === 0) setPage({ of: route, element: draw() });
  useEffect(() => {
    if (route.name === 'index') noteShelfTabPlace(place);
  }, [route, place]);

  if (!page) return null;
  return (
    <Animated.View {...reach} style={[s.scene, { backgroundColor: ground }, slide]}>
      <TabBlurTarget routeKey={route.key}>{page.element}</TabBlurTarget>
    </Animated.View>
  );
}

const s = StyleSheet.create({
  fill: { flex: 1 },
  // Otherwise a mouse that swipes to the next tab, or pulls the books up, would select text.
  scenes: { flex: 1, ...clipped, userSelect: 'none' },
  scene: { ...StyleSheet.absoluteFill, ...ownLayer },
});

export const Tabs = withLayoutContext(createNavigatorFactory(TabNavigator)().Navigator);
