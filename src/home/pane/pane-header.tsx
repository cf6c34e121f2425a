/*
 * Lays out the title, the search row and the scrolling tabs above the lists. Two shared values
 * drive the styles: the pane's progress fades the title in and makes room beside the search box
 * for the dock, and the search's collapse takes that room back. Measurements go up through
 * callbacks, so the parent can place things by them, and taps on tabs are passed up as well, since
 * the current tab is a prop.
 */
import { type Ref, useRef } from 'react';
import { type LayoutRectangle, Pressable, ScrollView, View } from 'react-native';
import Animated, { Extrapolation, interpolate, useAnimatedStyle } from 'react-native-reanimated';

import { ChipRow, useRevealed } from '@/ui/chip-scroll';
import { useHandler } from '@/lib/use-handler';
import { useHeaderRoom } from '@/ui/header-room';
import { SearchBox } from '@/ui/search-box';
import { AnimatedText, Text } from '@/ui/text';
import { Font, ShelfColumn, Space, themedStyles } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { SUB_TABS, type SubTab } from '../facts/facts';
import { STOCK_DOCK_H } from '../hero/stock-fly-button';
import { type Search } from '../search/use-search';
import { type Pane } from './use-pane';

export interface PaneHeaderProps {
  pane: Pane;
  search: Search;
  /** The width of the place where the stock button lands; 0 if there is no such button. */
  dockWidth: number;
  /**
   * Attached only while `dockWidth` is above 0; otherwise the dock isn't rendered.
   */
  dockRef: Ref<View>;
  onDockLayout: () => void;
  /**
   * The bottom is measured within the header's column, not on the screen.
   */
  onSearchRowEnd: (bottom: number) => void;
  subTab: SubTab;
  counts: Record<SubTab, number>;
  /**
   * Also called for the tab that is already current, so the receiver must handle that case.
   */
  onSubTab: (to: SubTab) => void;
}

/** The title, the search box and the names of the four lists; it can be pulled down. */
export function PaneHeader(props: PaneHeaderProps) {
  const { pane, search, dockWidth, dockRef, onDockLayout, subTab, counts } = props;
  const { home } = useStrings();
  const s = useStyles();
  const marginRight = useHeaderRoom(ShelfColumn);
  // Everything that an animated style refers to is copied to the animation's thread. `search` holds
  // a text box, which can't be copied, so the styles refer to these two values instead.
  const { progress } = pane;
  const { collapse } = search;
  // The title is invisible up to a progress of 0.3, half visible at 0.6 and full from 0.9 on.
  const titleFade = useAnimatedStyle(() => ({
    opacity: interpolate(progress.value, [0.3, 0.9], [0, 1], Extrapolation.CLAMP),
  }));
  // With a dock 100 wide and no collapse, the margin is 55 at a progress of 0.55 and 110 at 1. A
  // full collapse brings it to 0. Without a dock the gap of 10 must go too, hence the test.
  const besideDock = useAnimatedStyle(() => {
    const open = interpolate(progress.value, [0.1, 1], [0, 1], Extrapolation.CLAMP);
    return { marginRight: dockWidth ? (dockWidth + 10) * open * (1 - collapse.value) : 0 };
  });

  const tabs = useRef<ScrollView>(null);
  const { width: room } = useColumn(ShelfColumn);
  // Scrolls just far enough for the tab's right edge and the page margin to fit. Taking a room of
  // 360 and a margin of 16, a tab at 300 with a width of 80 gives 36. A tab that fits anyway gives
  // a negative number, which becomes 0, the start of the row.
  const reveal = useHandler(({ x, width }: LayoutRectangle) =>
    tabs.current?.scrollTo({ x: Math.max(0, x + width + Space.page - room) }),
  );
  const names: Record<SubTab, (count: number) => string> = {
    shelf: home.tabShelf,
    wish: home.tabWish,
    lists: home.tabLists,
    away: home.tabAway,
  };
  return (
    <View {...pane.headerHandlers}>
      <View style={s.header}>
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
          ref={tabs}
          horizontal
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          accessibilityRole="tablist"
          contentContainerStyle={s.tabs}
          style={s.tabsScroll}
        >
          <ChipRow value={reveal}>
            {SUB_TABS.map((tab) => (
              <Tab
                key={tab}
                name={names[tab](counts[tab])}
                chosen={tab === subTab}
                onPress={() => props.onSubTab(tab)}
              />
            ))}
          </ChipRow>
        </ScrollView>
      </View>
    </View>
  );
}

interface TabProps {
  name: string;
  chosen: boolean;
  onPress: () => void;
}

/**
 * Passes its layout to `useRevealed` with whether it is chosen, which is why it has to stand
 * inside the `ChipRow` that holds `reveal`.
 */
function Tab({ name, chosen, onPress }: TabProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="tab"
      aria-selected={chosen}
      hitSlop={{ top: 6, bottom: 6 }}
      onPress={onPress}
      onLayout={useRevealed(chosen)}
      style={[s.tab, chosen && s.current]}
    >
      <Text style={[s.tabText, chosen && s.currentText]}>{name}</Text>
    </Pressable>
  );
}

/**
 * The tab row's negative margin and equal inner padding cancel out: the first tab lines up with
 * the title, yet tabs can scroll through the page margin. The transparent underline keeps the
 * height the same when a tab is chosen.
 */
const useStyles = themedStyles((c) => ({
  header: { ...ShelfColumn, paddingTop: 8 },
  title: { fontFamily: Font.bold, fontSize: 26, lineHeight: 36, color: c.ink, marginBottom: 10 },
  dock: { position: 'absolute', right: 0, top: 0, height: STOCK_DOCK_H, pointerEvents: 'none' },
  tabsScroll: { marginHorizontal: -Space.page, marginTop: 10, flexGrow: 0 },
  tabs: { gap: 20, paddingHorizontal: Space.page },
  tab: { paddingVertical: 7, borderBottomWidth: 2, borderBottomColor: 'transparent' },
  current: { borderBottomColor: c.accent },
  tabText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink3 },
  currentText: { fontFamily: Font.bold, color: c.ink },
}));
