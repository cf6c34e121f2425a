/*
 * Draws cards in a row that snaps one at a time, with dots below for the current one. The scroll
 * offset is the only source of the position, so the dots follow a swipe while it is still moving.
 * A single card neither scrolls nor gets dots.
 */
import { type ReactNode, useState } from 'react';
import { FlatList, View } from 'react-native';

import { snapRow, snapStop } from '@/platform/browser-styles';
import { useKeepSwipe } from '@/ui/swipes';
import { ON_DARK, themedStyles } from '@/ui/theme';

/**
 * The separator, the snapping and the position below all count with this gap. If they differed,
 * cards would stop off their place and the dots would drift.
 */
const GAP = 10;

interface CarouselProps<T> {
  items: T[];
  width: number;
  keyOf: (item: T) => string;
  draw: (item: T, at: number) => ReactNode;
}

/** Cards side by side, one at a time. */
export function Carousel<T>({ items, width, keyOf, draw }: CarouselProps<T>) {
  // The nearest card. With a width of 300 a step is 310, so an offset of 150 gives 0 and one of
  // 160 gives 1.
  const [at, setAt] = useState(0);
  const hasMore = items.length > 1;
  const keep = useKeepSwipe({ enabled: hasMore });
  return (
    <View {...keep}>
      <FlatList
        horizontal
        data={items}
        keyExtractor={keyOf}
        renderItem={({ item, index }) => (
          <View style={[{ width }, snapStop]}>{draw(item, index)}</View>
        )}
        ItemSeparatorComponent={Gap}
        scrollEnabled={hasMore}
        showsHorizontalScrollIndicator={false}
        snapToInterval={width + GAP}
        decelerationRate="fast"
        style={snapRow}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) =>
          setAt(Math.round(nativeEvent.contentOffset.x / (width + GAP)))
        }
      />
      {hasMore && <Dots count={items.length} at={at} />}
    </View>
  );
}

/**
 * Defined outside the carousel, so it stays the same component between renders and the separators
 * are not mounted anew.
 */
const Gap = () => <View style={{ width: GAP }} />;

/**
 * Hidden from screen readers, as the dots only repeat the position that is visible in the row.
 */
export function Dots({ count, at }: { count: number; at: number }) {
  const s = useStyles();
  return (
    <View aria-hidden style={s.dots}>
      {Array.from({ length: count }, (_, dot) => (
        <View key={dot} style={[s.dot, dot === at && s.current]} />
      ))}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  dots: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    gap: 5,
    marginTop: 12,
  },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: ON_DARK.line },
  current: { width: 16, backgroundColor: c.accent },
}));
