import { type Ref } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import Animated, { Extrapolation, interpolate, useAnimatedStyle } from 'react-native-reanimated';

import { useHeaderRoom } from '@/ui/header-room';
import { SearchBox } from '@/ui/search-box';
import { AnimatedText, Text } from '@/ui/text';
import { Font, Space, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { SUB_TABS, type SubTab } from '../facts/facts';
import { STOCK_DOCK_H } from '../hero/stock-fly-button';
import { type Search } from '../search/use-search';
import { type Pane } from './use-pane';

export interface PaneHeaderProps {
  pane: Pane;
  search: Search;
  /** The place that the stock button lands on; 0 without one. */
  dockWidth: number;
  dockRef: Ref<View>;
  onDockLayout: () => void;
  onSearchRowEnd: (bottom: number) => void;
  subTab: SubTab;
  counts: Record<SubTab, number>;
  onSubTab: (to: SubTab) => void;
}

/** The title, the search box and the names of the four lists; it can be pulled down. */
export function PaneHeader(props: PaneHeaderProps) {
  const { pane, search, dockWidth, dockRef, onDockLayout, subTab, counts } = props;
  const { home } = useStrings();
  const s = useStyles();
  const marginRight = useHeaderRoom();
  // The animation's thread gets a copy of whatever a style names, and can copy no text box.
  const { progress } = pane;
  const { collapse } = search;
  const titleFade = useAnimatedStyle(() => ({
    opacity: interpolate(progress.value, [0.3, 0.9], [0, 1], Extrapolation.CLAMP),
  }));
  const besideDock = useAnimatedStyle(() => {
    const open = interpolate(progress.value, [0.1, 1], [0, 1], Extrapolation.CLAMP);
    return { marginRight: dockWidth ? (dockWidth + 10) * open * (1 - collapse.value) : 0 };
  });

  const names: Record<SubTab, (count: number) => string> = {
    shelf: home.tabShelf,
    wish: home.tabWish,
    lists: home.tabLists,
    away: home.tabAway,
  };
  return (
    <View {...pane.headerHandlers} style={s.header}>
      <AnimatedText
        accessibilityRole="header"
        numberOfLines={1}
        onPress={search.blur}
        style={[s.title, { marginRight }, titleFade]}
      >
        {home.shelfTitle}
      </AnimatedText>
      <View
        onLayout={({ nativeEvent: { layout } }) => props.onSearchRowEnd(layout.y + layout.height)}
      >
        <Animated.View style={besideDock}>
          <SearchBox {...search.input} hint={home.search} clears />
        </Animated.View>
        {dockWidth > 0 && (
          <View ref={dockRef} onLayout={onDockLayout} style={[s.dock, { width: dockWidth }]} />
        )}
      </View>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        accessibilityRole="tablist"
        contentContainerStyle={s.tabs}
        style={s.tabsScroll}
      >
        {SUB_TABS.map((tab) => (
          <Pressable
            key={tab}
            accessibilityRole="tab"
            aria-selected={tab === subTab}
            hitSlop={{ top: 6, bottom: 6 }}
            onPress={() => props.onSubTab(tab)}
            style={[s.tab, tab === subTab && s.current]}
          >
            <Text style={[s.tabText, tab === subTab && s.currentText]}>
              {names[tab](counts[tab])}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  header: { paddingTop: 8, paddingHorizontal: Space.page },
  title: { fontFamily: Font.bold, fontSize: 26, lineHeight: 36, color: c.ink, marginBottom: 10 },
  dock: { position: 'absolute', right: 0, top: 0, height: STOCK_DOCK_H, pointerEvents: 'none' },
  tabsScroll: { marginHorizontal: -Space.page, marginTop: 10, flexGrow: 0 },
  tabs: { gap: 20, paddingHorizontal: Space.page },
  tab: { paddingVertical: 7, borderBottomWidth: 2, borderBottomColor: 'transparent' },
  current: { borderBottomColor: c.accent },
  tabText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink3 },
  currentText: { fontFamily: Font.bold, color: c.ink },
}));
