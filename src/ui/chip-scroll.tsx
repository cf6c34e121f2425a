import { createContext, type ReactNode, use, useEffect, useRef, useState } from 'react';
import {
  type LayoutChangeEvent,
  type LayoutRectangle,
  ScrollView,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';

import { useHandler } from '@/lib/use-handler';

import { Gradient } from './gradient';
import { useRowReach } from './row-reach';
import { useKeepSwipe } from './swipes';
import { Space, useColors } from './theme';

const FADE_WIDTH = 96;
/** The fade grows denser towards the edge, so that a chip has faded away before it is cut off. */
const FADE_STOPS = Array.from({ length: 48 }, (_, at) => ({
  at: at / 47,
  opacity: Math.min(1, ((at + 1) / 48) ** 2 * 1.15),
}));

type Reveal = (chip: LayoutRectangle) => void;

/** Scrolls a chip, or something like it, into view. The row around the chips provides this. */
export const ChipRow = createContext<Reveal | null>(null);

/**
 * For a chip: when it is chosen, the row around it scrolls until all of it can be seen. Returns the
 * chip's `onLayout`.
 */
export function useRevealed(chosen: boolean) {
  const reveal = use(ChipRow);
  const place = useRef<LayoutRectangle>(undefined);
  useEffect(() => {
    if (chosen && place.current) reveal?.(place.current);
  }, [chosen, reveal]);
  return ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    place.current = layout;
    if (chosen) reveal?.(layout);
  };
}

interface ChipScrollProps {
  /**
   * The margin that the row reaches across, as in a sheet. Without it, the row stands in a page's
   * column, and runs on beyond it (`row-reach.ts`).
   */
  inset?: number;
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  /** A swipe over the chips never changes the tab. */
  ownSwipe?: boolean;
  fadeColor?: string;
  children: ReactNode;
}

/** One row of chips, which scrolls when it must. */
export function ChipScroll({
  inset,
  style,
  contentStyle,
  ownSwipe = false,
  fadeColor,
  children,
}: ChipScrollProps) {
  const { ground } = useColors();
  const pageReach = useRowReach();
  const reach = inset ?? pageReach;
  const scroll = useRef<ScrollView>(null);
  const seen = useRef({ offset: 0, width: 0, content: 0 });
  /**
   * A chosen chip to which the row can't scroll yet: chips report their places before the row has
   * its full size.
   */
  const waiting = useRef<LayoutRectangle>(null);
  const [scrollable, setScrollable] = useState(false);
  const [atEnd, setAtEnd] = useState(true);
  const furthest = () => Math.max(0, seen.current.content - seen.current.width);

  const look = (change: Partial<typeof seen.current>) => {
    Object.assign(seen.current, change);
    const end = furthest();
    setScrollable(end > 1);
    setAtEnd(end <= 1 || seen.current.offset >= end - 2);
  };
  const reveal = useHandler((chip: LayoutRectangle) => {
    const { offset, width: room, content } = seen.current;
    const isSized = room > 0 && content > 0;
    const least = chip.x + chip.width + FADE_WIDTH - room;
    waiting.current = isSized && least <= furthest() ? null : chip;
    if (!isSized) return;
    const most = chip.x - reach;
    const to = Math.min(furthest(), Math.max(0, offset < least ? Math.min(least, most) : most));
    if (offset < least || offset > most) scroll.current?.scrollTo({ x: to, animated: true });
  });

  const resize = (change: Partial<typeof seen.current>) => {
    look(change);
    if (seen.current.width === 0 || seen.current.content === 0) return;
    if (waiting.current) reveal(waiting.current);
    const end = furthest();
    if (seen.current.offset <= end) return;
    // Chips at the end have gone, so the row is scrolled too far.
    look({ offset: end });
    scroll.current?.scrollTo({ x: end, animated: false });
  };

  const keep = useKeepSwipe({
    enabled: ownSwipe || scrollable,
    atEnd: (direction) => {
      if (ownSwipe) return false;
      const { offset } = seen.current;
      return direction === 'prev' ? offset <= 1 : offset >= furthest() - 1;
    },
  });
  return (
    <View style={[{ marginHorizontal: -reach }, style]} {...keep}>
      <ScrollView
        ref={scroll}
        horizontal
        scrollEnabled={scrollable}
        bounces={false}
        overScrollMode="never"
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={16}
        // Both sides are named apart, so that `contentStyle` can change one of them. In a browser,
        // `paddingRight` wouldn't prevail over `paddingHorizontal`.
        contentContainerStyle={[
          styles.row,
          { paddingLeft: reach, paddingRight: inset ?? Space.page },
          contentStyle,
        ]}
        onLayout={({ nativeEvent }) => resize({ width: nativeEvent.layout.width })}
        onContentSizeChange={(content) => resize({ content })}
        onScroll={({ nativeEvent }) => look({ offset: nativeEvent.contentOffset.x })}
      >
        <ChipRow value={reveal}>{children}</ChipRow>
      </ScrollView>
      {!atEnd && (
        <View style={styles.fade}>
          <Gradient color={fadeColor ?? ground} stops={FADE_STOPS} to="right" />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { alignItems: 'center', gap: 8 },
  fade: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    width: FADE_WIDTH,
    pointerEvents: 'none',
  },
});
