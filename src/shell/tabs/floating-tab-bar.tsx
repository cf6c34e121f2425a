/*
 * Draws the row of tab buttons over the pages and turns presses into changes of tab. The layout
 * takes two passes: the labels first report their own widths, and once all are known, the sums
 * from `bar-width` give the shared padding, the items' widths and the indicator's place. Which tab
 * is in front comes from outside as `index`; a press only asks for another one through
 * `navigateToTab`.
 */
import { BlurView } from 'expo-blur';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { setNavBarSideInset } from '@/lib/nav-bar-inset';
import { useHandler } from '@/lib/use-handler';
import { passesWheel } from '@/platform/passes-wheel';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, hexA, NavBarBottomGap, themedStyles, useAppScheme, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { BAR_PADDING, GLYPH_SIZE, itemPadding, itemWidth, wholeWidth } from './bar-width';
import { blurTargetOf } from './blur-targets';
import { Indicator } from './indicator';
import { TABS } from './tab-list';

const HEIGHT = 68;
const RADIUS = HEIGHT / 2;
/**
 * 34 - 6 = 28 is half of the 56 that the padding leaves of the height, so the items' round ends
 * run parallel to the bar's.
 */
const ITEM_RADIUS = RADIUS - BAR_PADDING;
const FOCUSED = '#F58B0C';

interface TabRoute {
  key: string;
  name: string;
}

/**
 * `index` must be a valid place in `routes`. `TabPages` compares only `index`, `drawn` and the
 * routes, so a new `emitter` or `navigateToTab` alone doesn't draw the bar again.
 */
export interface TabBarProps {
  routes: TabRoute[];
  index: number;
  emitter: {
    emit: (event: { type: 'tabPress'; target: string; canPreventDefault: true }) => {
      defaultPrevented: boolean;
    };
  };
  navigateToTab: (routeKey: string) => void;
}

/** Floats over the tabs and blurs the one behind it. */
export function FloatingTabBar({ routes, index, emitter, navigateToTab }: TabBarProps) {
  const s = useStyles();
  const scheme = useAppScheme();
  const window = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const [labels, setLabels] = useState<Record<string, number>>({});
  const [barWidth, setBarWidth] = useState(NaN);
  // Half of what the bar leaves free: in a window of 390, a bar of 348 gives 21. Before the first
  // layout, the inset is `NaN`.
  useEffect(() => setNavBarSideInset((window.width - barWidth) / 2), [window.width, barWidth]);

  const focused = routes[index]!;
  // The order is that of `TABS`, and a tab without a route is left out. The route objects aren't
  // copied, so comparing them with `focused` by `===` works.
  const tabs = TABS.flatMap((tab) => {
    const route = routes.find(({ name }) => name === tab.name);
    return route ? [{ ...tab, route }] : [];
  });
  const padding = itemPadding(window.width, Object.values(labels), tabs.length);
  // A label without a width yet gives `NaN`. Labels of 28, 30, 22 and 40 with a padding of 27 give
  // 82, 84, 76 and 94.
  const widths = tabs.map(({ name }) => itemWidth(labels[name] ?? NaN, padding));
  const at = tabs.findIndex(({ route }) => route === focused);
  // The sum starts with the bar's own padding: the third tab lies at 6 + 82 + 84 = 172. One `NaN`
  // on the way makes it `NaN`, and the indicator isn't drawn.
  const left = widths.slice(0, at).reduce((sum, width) => sum + width, BAR_PADDING);

  // Builds on the state before it, since several labels can report between two renders. Spreading
  // `labels` itself could lose some of them.
  const measure = useHandler((name: string, width: number) =>
    setLabels((before) => ({ ...before, [name]: width })),
  );
  // The event goes out for the tab in front too, so listeners hear of a second press. Only another
  // tab is opened, and only if no listener prevented it.
  const press = useHandler((route: TabRoute) => {
    const { defaultPrevented } = emitter.emit({
      type: 'tabPress',
      target: route.key,
      canPreventDefault: true,
    });
    if (route !== focused && !defaultPrevented) navigateToTab(route.key);
  });

  // The outer view is as wide as the window, so `box-none` lets touches beside the bar reach the
  // page. A bottom inset of 0 counts as 8, which leaves just `NavBarBottomGap`; an inset of 34
  // adds 26 to it.
  return (
    <View
      style={[s.place, { bottom: Math.max(bottom, 8) + NavBarBottomGap - 8 }]}
      pointerEvents="box-none"
    >
      <View
        accessibilityRole="tablist"
        style={s.bar}
        onLayout={({ nativeEvent }) => setBarWidth(nativeEvent.layout.width)}
        {...passesWheel}
      >
        <View style={s.frosted}>
          <BlurView
            blurTarget={blurTargetOf(focused.key)}
            blurMethod="dimezisBlurViewSdk31Plus"
            intensity={85}
            tint={scheme}
            style={StyleSheet.absoluteFill}
          />
          <View style={s.frost} />
        </View>
        <Indicator
          tab={focused.name}
          left={left}
          width={widths[at] ?? NaN}
          inset={BAR_PADDING}
          radius={ITEM_RADIUS}
        />
        {tabs.map(({ name, label, glyph, route }, index) => (
          <TabItem
            key={name}
            route={route}
            label={label}
            glyph={glyph}
            focused={route === focused}
            padding={padding}
            width={widths[index]!}
            onPress={press}
            onLabel={measure}
          />
        ))}
        <View style={[s.rim, s.outerRim]} />
        <View style={[s.rim, s.innerRim]} />
      </View>
    </View>
  );
}

interface TabItemProps extends Pick<(typeof TABS)[number], 'label' | 'glyph'> {
  route: TabRoute;
  focused: boolean;
  padding: number;
  /** `NaN` until the labels are measured. */
  width: number;
  onPress: (route: TabRoute) => void;
  onLabel: (name: string, width: number) => void;
}

/**
 * The text reports its width without the item's padding, so the padding isn't counted twice. While
 * `width` is `NaN`, `||` leaves `minWidth` unset.
 */
function TabItem(props: TabItemProps) {
  const { route, label, glyph, focused, padding, width, onPress, onLabel } = props;
  const s = useStyles();
  const c = useColors();
  const color = focused ? FOCUSED : c.ink;
  return (
    <Pressable
      accessibilityRole="tab"
      aria-selected={focused}
      hitSlop={6}
      onPress={() => onPress(route)}
      style={[s.item, { paddingHorizontal: padding, minWidth: width || undefined }]}
    >
      <MIcon name={glyph} size={GLYPH_SIZE} color={color} filled={focused} />
      <Text
        numberOfLines={1}
        onLayout={({ nativeEvent }) => onLabel(route.name, wholeWidth(nativeEvent.layout.width))}
        style={[s.label, { color }]}
      >
        {useStrings().tabs[label]}
      </Text>
    </Pressable>
  );
}

/**
 * The rims lie over the tabs, so they must let presses through. The inner one is 1 further in and
 * has a radius smaller by 1, which keeps the two curves parallel.
 */
const useStyles = themedStyles((c, shadows, scheme) => ({
  place: { position: 'absolute', left: 0, right: 0, alignItems: 'center' },
  bar: {
    flexDirection: 'row',
    height: HEIGHT,
    padding: BAR_PADDING,
    borderRadius: RADIUS,
    userSelect: 'none',
    ...shadows.nav,
  },
  frosted: { ...StyleSheet.absoluteFill, borderRadius: RADIUS, overflow: 'hidden' },
  frost: {
    ...StyleSheet.absoluteFill,
    backgroundColor: hexA(c.surface, scheme === 'dark' ? 0.55 : 0.5),
  },
  item: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    paddingVertical: 7,
    borderRadius: ITEM_RADIUS,
  },
  label: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 15 },
  rim: { position: 'absolute', borderWidth: 1, pointerEvents: 'none' },
  outerRim: { inset: 0, borderRadius: RADIUS, borderColor: c.line },
  innerRim: {
    inset: 1,
    borderRadius: RADIUS - 1,
    borderColor: hexA('#FFFFFF', scheme === 'dark' ? 0.06 : 0.6),
  },
}));
