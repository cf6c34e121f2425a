import { BlurView } from 'expo-blur';
import { CommonActions } from 'expo-router/react-navigation';
import { useState } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { yieldNotices } from '@/capsule';
import { setNavBarSideInset } from '@/lib/nav-bar-inset';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import {
  Font,
  hexA,
  NavBarBottomGap,
  themedStyles,
  useAppScheme,
  useColors,
  wash,
} from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { BAR_PADDING, GLYPH_SIZE, itemPadding, itemWidth } from './bar-width';
import { blurTargetOf } from './blur-targets';
import { TABS } from './tab-list';
import { useIndicator } from './use-indicator';

const HEIGHT = 68;
const RADIUS = HEIGHT / 2;
const ITEM_RADIUS = RADIUS - BAR_PADDING;
const FOCUSED = '#F58B0C';

interface TabRoute {
  key: string;
  name: string;
}

export interface TabBarProps {
  state: { key: string; index: number; routes: TabRoute[] };
  navigation: {
    emit: (event: { type: 'tabPress'; target: string; canPreventDefault: true }) => {
      defaultPrevented: boolean;
    };
    dispatch: (action: object) => void;
  };
}

export const showTab = ({ state, navigation }: TabBarProps, route: TabRoute): void =>
  navigation.dispatch({ ...CommonActions.navigate(route.name), target: state.key });

/** Floats over the tabs and blurs the one behind it. */
export function FloatingTabBar({ state, navigation }: TabBarProps) {
  const s = useStyles();
  const scheme = useAppScheme();
  const window = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const [labels, setLabels] = useState<Record<string, number>>({});

  const focused = state.routes[state.index]!;
  const tabs = TABS.flatMap((tab) => {
    const route = state.routes.find(({ name }) => name === tab.name);
    return route ? [{ ...tab, route }] : [];
  });
  const padding = itemPadding(window.width, Object.values(labels), tabs.length);
  const widths = tabs.map(({ name }) => itemWidth(labels[name] ?? NaN, padding));
  const at = tabs.findIndex(({ route }) => route === focused);
  const left = widths.slice(0, at).reduce((sum, width) => sum + width, BAR_PADDING);
  const indicator = useIndicator(focused.name, left, widths[at] ?? NaN);

  const press = (route: TabRoute) => {
    const { defaultPrevented } = navigation.emit({
      type: 'tabPress',
      target: route.key,
      canPreventDefault: true,
    });
    if (route === focused || defaultPrevented) return;
    yieldNotices();
    showTab({ state, navigation }, route);
  };

  return (
    <View
      style={[s.place, { bottom: Math.max(bottom, 8) + NavBarBottomGap - 8 }]}
      pointerEvents="box-none"
    >
      <View
        accessibilityRole="tablist"
        style={s.bar}
        onLayout={({ nativeEvent }) =>
          setNavBarSideInset((window.width - nativeEvent.layout.width) / 2)
        }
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
        <Animated.View style={[s.indicator, indicator]} />
        {tabs.map(({ name, label, glyph, route }, index) => (
          <TabItem
            key={name}
            label={label}
            glyph={glyph}
            focused={route === focused}
            padding={padding}
            width={widths[index]!}
            onPress={() => press(route)}
            onLabel={(width) => setLabels((before) => ({ ...before, [name]: width }))}
          />
        ))}
        <View style={[s.rim, s.outerRim]} />
        <View style={[s.rim, s.innerRim]} />
      </View>
    </View>
  );
}

interface TabItemProps extends Pick<(typeof TABS)[number], 'label' | 'glyph'> {
  focused: boolean;
  padding: number;
  /** No number until the labels are measured. */
  width: number;
  onPress: () => void;
  onLabel: (width: number) => void;
}

function TabItem({ label, glyph, focused, padding, width, onPress, onLabel }: TabItemProps) {
  const s = useStyles();
  const c = useColors();
  const color = focused ? FOCUSED : c.ink;
  return (
    <Pressable
      accessibilityRole="tab"
      aria-selected={focused}
      hitSlop={6}
      onPress={onPress}
      style={[s.item, { paddingHorizontal: padding, minWidth: width || undefined }]}
    >
      <MIcon name={glyph} size={GLYPH_SIZE} color={color} filled={focused} />
      <Text
        numberOfLines={1}
        onLayout={({ nativeEvent }) => onLabel(Math.ceil(nativeEvent.layout.width))}
        style={[s.label, { color }]}
      >
        {useStrings().tabs[label]}
      </Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c, shadows, scheme) => ({
  place: { position: 'absolute', left: 0, right: 0, alignItems: 'center' },
  bar: {
    flexDirection: 'row',
    height: HEIGHT,
    padding: BAR_PADDING,
    borderRadius: RADIUS,
    ...shadows.nav,
  },
  frosted: { ...StyleSheet.absoluteFill, borderRadius: RADIUS, overflow: 'hidden' },
  frost: {
    ...StyleSheet.absoluteFill,
    backgroundColor: hexA(c.surface, scheme === 'dark' ? 0.55 : 0.5),
  },
  indicator: {
    position: 'absolute',
    left: 0,
    top: BAR_PADDING,
    bottom: BAR_PADDING,
    borderRadius: ITEM_RADIUS,
    backgroundColor: wash(c, scheme === 'dark' ? 0.1 : 0.07),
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
