/*
 * Lays out the home tab as two layers: a first page that stays in place, and a book pane that
 * slides up over it. A single `progress` value from `usePane` drives the slide and the fade, while
 * the resting position, 0 or 1, decides which layer can be reached. The geometry depends on the
 * measured height of the page, so a layout change flows through `pageH` into the distance that the
 * pane travels. The stock button spans both layers and is therefore set up here.
 */
import { type ReactNode, useRef, useState } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { Extrapolation, interpolate, useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useHour } from '@/lib/use-today';
import { clipped } from '@/platform/browser-styles';
import { useOutOfReach } from '@/platform/out-of-reach';
import { openRoute } from '@/ui/open-route';
import { themedStyles } from '@/ui/theme';
import { useBackButton } from '@/ui/use-back-button';
import { useStrings } from '@/ui/use-strings';

import { useHomeDecor } from '../decor/use-home-decor';
import { shelfFlags } from '../facts/facts';
import { type ShelfSnapshot } from '../facts/snapshot';
import { type FamilyFacts } from '../facts/use-family-facts';
import { type useShelfSnapshot } from '../facts/use-snapshot';
import { heroGeometry } from '../hero/geometry';
import { heroFacts } from '../hero/hero-facts';
import { DecorOverNav, HeroPage } from '../hero/hero-page';
import { useStockButton } from '../hero/stock-button';
import { BookPane } from '../pane/book-pane';
import { useMouse } from '../pane/use-mouse';
import { type Pane, type PanePosition, usePane, usePanePosition } from '../pane/use-pane';
import { useSearch } from '../search/use-search';

/**
 * Narrows `snapshot` to a loaded one, so nothing below has to deal with null. The caller must wait
 * for the snapshot before it renders the pages.
 */
type Library = ReturnType<typeof useShelfSnapshot> & { snapshot: ShelfSnapshot };

/** The first page, and the books that slide up over it. */
export function ShelfPages({ family, ...library }: Library & { family: FamilyFacts }) {
  const t = useStrings();
  const s = useStyles();
  const window = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const now = useHour();
  const page = useRef<View>(null);
  // The window's height is only a first guess for the first render; `onLayout` replaces it with
  // the real height of the page.
  const [pageH, setPageH] = useState(window.height);

  const { snapshot } = library;
  const { access } = family;
  // The first page describes the whole shelf, so the flags are taken with a fixed tab and filter,
  // whatever the book pane is showing.
  const flags = shelfFlags({ ...family, snapshot, subTab: 'shelf', filter: 'all' });
  const hero = heroFacts({
    ...family,
    t,
    now,
    flags,
    week: snapshot.week,
    currentChild: snapshot.currentChild,
  });

  const decor = useHomeDecor();
  const geometry = heroGeometry({ pageH, winW: window.width, insets }, decor);
  const pane = usePane(geometry.shift);
  useMouse(page, pane);
  const search = useSearch();
  // One button with two homes: `heroSlot` is laid over the hero's facts further down, and `dock`
  // goes to the book pane. `layoutKey` joins the values that can move the button into one string,
  // so it changes as soon as one of them does. A new value that shifts the layout of the first
  // page belongs in this list.
  const stock = useStockButton({
    page,
    pane,
    search,
    settled: hero.settled,
    offered: flags.paneStock,
    layoutKey: [
      geometry.pillsTop,
      geometry.shift,
      hero.left?.label,
      access.canLog,
      access.hasChild,
      access.isManager,
    ].join(),
    onPress: () => openRoute('/scan?mode=inventory'),
  });

  const { shift } = geometry;
  const { progress } = pane;
  // At progress 0 the pane sits `shift` below its place, at 1 it is in place. With a shift of 400,
  // progress 0.25 puts it 300 down. The fade is much quicker: it is half done at 0.075 and
  // complete at 0.15.
  const sliding = useAnimatedStyle(() => ({
    transform: [{ translateY: shift * (1 - progress.value) }],
  }));
  // At rest the books are invisible. Otherwise a piece of them would show around the tab bar.
  const appearing = useAnimatedStyle(() => ({
    opacity: interpolate(progress.value, [0, 0.15], [0, 1], Extrapolation.CLAMP),
  }));
  // Later children are drawn over earlier ones, so the order matters. The sliding layer covers the
  // whole page, but `box-none` lets touches beside the pane through to the hero. `PeekTapLayer`
  // has to stay outside the `PanePart` of the books, which can't be touched while the pane is
  // down, just when the tap is needed. `collapsable={false}` keeps a native view on Android for
  // `page` to refer to.
  return (
    <View
      ref={page}
      collapsable={false}
      onLayout={({ nativeEvent }) => setPageH(nativeEvent.layout.height)}
      style={s.page}
      {...pane.heroHandlers}
    >
      <PanePart pane={pane} at={0}>
        <HeroPage
          pane={pane}
          decor={decor}
          geometry={geometry}
          hero={{ ...hero, ...stock.heroSlot }}
        />
      </PanePart>
      <Animated.View pointerEvents="box-none" style={[StyleSheet.absoluteFill, sliding]}>
        <View pointerEvents="none" style={{ height: insets.top }} />
        <View style={s.pane}>
          <Animated.View style={[s.fill, appearing]}>
            <PanePart pane={pane} at={1}>
              <BookPane
                family={family}
                {...library}
                pane={pane}
                search={search}
                dock={stock.dock}
              />
            </PanePart>
          </Animated.View>
          <PeekTapLayer pane={pane} label={t.home.shelfTitle} />
        </View>
      </Animated.View>
      <DecorOverNav pane={pane} decor={decor} geometry={geometry} />
      {stock.element}
    </View>
  );
}

interface PanePartProps {
  pane: Pane;
  /** Where the pane is while this part is in front. */
  at: PanePosition;
  children: ReactNode;
}

/** One of the two pages. Touches, keys and screen readers only reach it while it is in front. */
function PanePart({ pane, at, children }: PanePartProps) {
  // Both parts stay mounted all the time, so the one behind keeps its state, such as a scroll
  // position.
  const inFront = usePanePosition(pane) === at;
  return (
    <View {...useOutOfReach(!inFront, true)} style={{ flex: 1 }}>
      {children}
    </View>
  );
}

/**
 * While the book pane is down, a tap on its strip above the tab bar brings the books up. The phone's
 * back button takes them down again instead of ending the app.
 */
function PeekTapLayer({ pane, label }: { pane: Pane; label: string }) {
  const isUp = usePanePosition(pane) === 1;
  // This hook must run before the early return, since hooks have to be called in the same order at
  // every render. While the pane is down it is disabled.
  useBackButton(isUp, pane.lower);
  if (isUp) return null;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={pane.raise}
      style={StyleSheet.absoluteFill}
    />
  );
}

/**
 * The pane has the same ground as the page and doesn't fade itself, only the books in it do. At
 * rest it therefore looks like an empty piece of the page.
 */
const useStyles = themedStyles((c) => ({
  page: { ...clipped, flex: 1, backgroundColor: c.ground },
  pane: { flex: 1, backgroundColor: c.ground },
  fill: { flex: 1 },
}));
