/*
 * Lays photos out in a grid where a long press lifts one and carries it to another slot. The order
 * belongs to the caller: the grid passes on a new list, or the uri to remove, and draws whatever
 * comes back in `pages`. Lifting sets `way` and starts the drag; moves turn the finger's offset
 * into a slot, and the photos in between spring aside. On release `way` is cleared, and a new
 * order goes out only if the slot changed.
 */
import { useEffect, useState } from 'react';
import { Pressable, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';

import { moved } from '@/lib/moved';
import { feelSelection } from '@/platform/haptics';
import { heldTouch } from '@/platform/browser-styles';
import { type LongPressDrag, useLongPressDrag } from '@/ui/use-long-press-drag';
import { Image } from '@/ui/image';
import { IconClose } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { gridOf, shownSlot } from './shots';

const HOLD_MS = 220;
const SPRING = { damping: 18, stiffness: 220, mass: 0.6 };

interface ShotGridProps {
  pages: string[];
  onDrop: (uri: string) => void;
  onReorder: (pages: string[]) => void;
  /** The page must not scroll while a photo is carried. */
  onCarry: (carries: boolean) => void;
}

/** The photos in their order; one that is held can be carried to another place. */
export function ShotGrid({ pages, onDrop, onReorder, onCarry }: ShotGridProps) {
  const [width, setWidth] = useState(0);
  // Indexes into `pages`: the slot the carried photo came from and the one it is over now. Null
  // while nothing is carried. `pages` stays untouched until the drop, so a cancelled drag has
  // nothing to undo.
  const [way, setWay] = useState<{ from: number; hover: number } | null>(null);
  const grid = gridOf(width, pages.length);
  const drag = useLongPressDrag({
    onMove(_, dx, dy) {
      if (!way) return;
      // With a width of 340 the columns are 70 apart: a photo from slot 1 moved 80 to the right
      // has its x at 150, which rounds to slot 2. Moves within one slot stop at the next check, so
      // the haptic tick comes once per change.
      const hover = grid.slotAt(way.from, dx, dy);
      if (hover === way.hover) return;
      feelSelection();
      setWay({ ...way, hover });
    },
    onEnd(_, cancelled) {
      // `way` keeps this render's value after the reset, so the checks below can still read it.
      // Both resets come first because a cancelled or unmoved drag has to let the page scroll
      // again too.
      setWay(null);
      onCarry(false);
      if (!way || cancelled || way.hover === way.from) return false;
      onReorder(moved(pages, way.from, way.hover));
      return true;
    },
  });
  const lift = (at: number) => {
    // With `hover` equal to `from`, no photo shifts yet. The drag's id is the uri, which is also
    // the tile's key, so a uri may stand in `pages` only once.
    setWay({ from: at, hover: at });
    onCarry(true);
    drag.start(pages[at]!);
  };
  // The tiles are positioned absolutely and give this view no height, so it is set here. Before
  // the first layout the width is 0 and cells would be -8 wide, so nothing is drawn.
  return (
    <View
      {...drag.panHandlers}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={{ height: width > 0 ? grid.whole : 0 }}
    >
      {width > 0 &&
        pages.map((uri, at) => (
          <PageTile
            key={uri}
            uri={uri}
            number={at + 1}
            size={{ width: grid.cell, height: grid.height }}
            at={grid.place(way ? shownSlot(at, way.from, way.hover) : at)}
            carried={!!way}
            drag={drag}
            onLift={() => lift(at)}
            onDrop={() => onDrop(uri)}
          />
        ))}
    </View>
  );
}

interface PageTileProps {
  uri: string;
  number: number;
  size: { width: number; height: number };
  at: { x: number; y: number };
  /** Some photo is being carried. */
  carried: boolean;
  drag: LongPressDrag;
  onLift: () => void;
  onDrop: () => void;
}

function PageTile({ uri, number, size, at, carried, drag, onLift, onDrop }: PageTileProps) {
  const s = useStyles();
  const { common } = useStrings();
  const isLifted = drag.dragId === uri;
  const x = useSharedValue(at.x);
  const y = useSharedValue(at.y);
  // A lifted tile keeps its base position, because the style below adds the finger's offset to it.
  useEffect(() => {
    if (isLifted) return;
    // After the drop everything stands in its new place at once.
    x.set(carried ? withSpring(at.x, SPRING) : at.x);
    y.set(carried ? withSpring(at.y, SPRING) : at.y);
  }, [at.x, at.y, carried, isLifted, x, y]);
  const { x: dx, y: dy } = drag.xy;
  const style = useAnimatedStyle(() => ({
    opacity: isLifted ? 0.96 : 1,
    transform: [
      { translateX: x.get() + (isLifted ? dx.get() : 0) },
      { translateY: y.get() + (isLifted ? dy.get() : 0) },
      { scale: isLifted ? 1.08 : 1 },
    ],
  }));
  return (
    <Animated.View style={[s.tile, size, isLifted && s.lifted, style]}>
      <Pressable
        accessibilityRole="image"
        accessibilityLabel={String(number)}
        delayLongPress={HOLD_MS}
        onLongPress={onLift}
        onPressOut={drag.onPressOut}
        style={[s.photo, heldTouch]}
      >
        <Image source={{ uri }} contentFit="cover" style={s.photo} />
        <Text style={s.number}>{number}</Text>
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${common.del} ${number}`}
        hitSlop={8}
        onPress={onDrop}
        style={s.drop}
      >
        <IconClose size={11} color="#FFFFFF" />
      </Pressable>
    </Animated.View>
  );
}

const useStyles = themedStyles((c) => ({
  tile: { position: 'absolute', left: 0, top: 0 },
  lifted: { zIndex: 2 },
  photo: {
    width: '100%',
    height: '100%',
    borderRadius: 9,
    overflow: 'hidden',
    backgroundColor: c.coverPlaceholder,
  },
  number: {
    position: 'absolute',
    left: 4,
    bottom: 4,
    minWidth: 18,
    paddingHorizontal: 4,
    borderRadius: 9,
    overflow: 'hidden',
    textAlign: 'center',
    backgroundColor: 'rgba(0,0,0,0.6)',
    fontFamily: Font.semibold,
    fontSize: 11,
    lineHeight: 18,
    color: '#FFFFFF',
  },
  drop: {
    position: 'absolute',
    right: 4,
    top: 4,
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: 'rgba(0,0,0,0.6)',
  },
}));
