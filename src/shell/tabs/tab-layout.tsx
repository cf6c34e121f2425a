import { Tabs } from 'expo-router/js-tabs';
import { useRef } from 'react';
import { type Animated, Easing, useWindowDimensions, View } from 'react-native';

import { useSignedIn } from '@/api/signed-in';
import { yieldNotices } from '@/capsule';
import { HomeDecorHost, noteHomeTabProgress } from '@/shelf/decor';
import { useSwipeTabs } from '@/ui/swipes';
import { useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { TabBlurTarget } from './blur-targets';
import { FloatingTabBar, showTab, type TabBarProps } from './floating-tab-bar';
import { HeaderOverlay } from './header-overlay';
import { TABS } from './tab-list';

const SLIDE = {
  animation: 'timing' as const,
  config: { duration: 260, easing: Easing.out(Easing.cubic), isInteraction: false },
};

/** The app's home: four tabs side by side. */
export function TabLayout() {
  if (!useSignedIn()) return null;
  return (
    <HomeDecorHost>
      <SwipeableTabs />
      <HeaderOverlay />
    </HomeDecorHost>
  );
}

interface Slide {
  current: { progress: Animated.Value };
}

function SwipeableTabs() {
  const { tabs: labels } = useStrings();
  const { ground } = useColors();
  const { width } = useWindowDimensions();
  const bar = useRef<TabBarProps>(null);

  const goBeside = (step: number) => {
    if (!bar.current) return;
    const { state, navigation } = bar.current;
    const at = TABS.findIndex(({ name }) => name === state.routes[state.index]?.name);
    const route = state.routes.find(({ name }) => name === TABS[at + step]?.name);
    if (!route) return;
    yieldNotices();
    showTab({ state, navigation }, route);
  };
  const swipes = useSwipeTabs({ onNext: () => goBeside(1), onPrev: () => goBeside(-1) });

  const slide = ({ current: { progress } }: Slide) => {
    const translateX = progress.interpolate({ inputRange: [-1, 1], outputRange: [-width, width] });
    return { sceneStyle: { transform: [{ translateX }] } };
  };
  const slideHome = (scene: Slide) => {
    noteHomeTabProgress(scene.current.progress);
    return slide(scene);
  };

  return (
    <View style={{ flex: 1 }} {...swipes}>
      <Tabs
        detachInactiveScreens={false}
        tabBar={({ state, navigation }) => {
          const props = { state, navigation } as TabBarProps;
          bar.current = props;
          return <FloatingTabBar {...props} />;
        }}
        screenLayout={({ route, children }) => (
          <TabBlurTarget routeKey={route.key}>{children}</TabBlurTarget>
        )}
        screenOptions={{
          headerShown: false,
          sceneStyle: { backgroundColor: ground },
          transitionSpec: SLIDE,
          sceneStyleInterpolator: slide,
        }}
      >
        {TABS.map(({ name, label }) => (
          <Tabs.Screen
            key={name}
            name={name}
            options={{
              title: labels[label],
              sceneStyleInterpolator: name === 'index' ? slideHome : slide,
            }}
          />
        ))}
      </Tabs>
    </View>
  );
}
