/*
 * Draws one bookcase of the grid as a pile of photos with its name and counts, and takes part in
 * the grid's dragging. A tap opens the bookcase; a long press starts the shared drag if this one
 * may be merged. The grid owns the drag and says which tile is hovered, while each tile works out
 * for itself whether it is the held one. Each tile also reports its laid-out size, from which the
 * grid finds the tile under the finger.
 */
import { Pressable, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import { blackA } from '@/constants/palette';
import { heldTouch } from '@/platform/browser-styles';
import { type Bookcase } from '@/store/locations';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, WHITE } from '@/ui/theme';
import { type LongPressDrag, LONG_PRESS_MS } from '@/ui/use-long-press-drag';
import { useStrings } from '@/ui/use-strings';

import { type Size } from '../photo/photo-box';
import { PlacePhoto } from '../photo/place-photo';

/** Room for the photos that stick out behind the first one. */
const STACK = 6;
/**
 * Height divided by width, the same for each tile whatever shape its photo has, so the rows of the
 * grid stay even.
 */
const PHOTO_ASPECT = 0.8;

interface ShelfTileProps {
  bookcase: Bookcase;
  width: number;
  /**
   * One object shared by all tiles; its dragId tells which of them is held.
   */
  drag: LongPressDrag;
  /** Another bookcase is held over this one. */
  hovered: boolean;
  /** Can be dropped on another one. */
  merges: boolean;
  onOpen: () => void;
  /**
   * The grid needs these sizes to find drop targets, and it takes the first tile's height for its
   * own height as well.
   */
  onSize: (size: Size) => void;
}

/** A bookcase at home: its photos in a pile, its name and what stands there. */
export function ShelfTile({ bookcase, width, drag, hovered, merges, ...props }: ShelfTileProps) {
  const s = useStyles();
  const t = useStrings();
  const { id, name, photos, count } = bookcase;
  // Undefined when the bookcase has no photos. The box below then stays empty but keeps its size.
  const [first] = photos;
  // The photo is narrower than the tile by the room for the pile. A tile of 160 gives a width of
  // 154 and a height of 154 * 0.8 = 123.2, rounded to 123.
  const box = { w: width - STACK, h: Math.round((width - STACK) * PHOTO_ASPECT) };
  // Counts the spots in all photos, including those that the pile hides.
  const spots = photos.reduce((sum, photo) => sum + photo.spots.length, 0);
  const dragged = drag.dragId === id;
  const { x, y } = drag.xy;
  // Unlike in the photo row, the held tile moves both ways, because the grid has several lines.
  // Other tiles get an empty transform, which also returns the held one to its place afterwards.
  const following = useAnimatedStyle(() =>
    dragged
      ? { transform: [{ translateX: x.get() }, { translateY: y.get() }, { scale: 1.04 }] }
      : { transform: [] },
  );
  // An empty name falls back to the general one, for the screen reader as well as for the text.
  const label = name || t.locationUnnamed;
  return (
    <Animated.View
      onLayout={({ nativeEvent: { layout } }) =>
        props.onSize({ w: layout.width, h: layout.height })
      }
      style={[{ width }, dragged && s.dragged, following]}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={label}
        delayLongPress={LONG_PRESS_MS}
        onPress={props.onOpen}
        // Without a handler for long presses, browsers open their own menu for the picture.
        onLongPress={() => merges && drag.start(id)}
        onPressOut={drag.onPressOut}
        style={heldTouch}
      >
        <View style={s.stack}>
          {photos.length > 2 && <View style={[s.layer, s.third, sizeOf(box)]} />}
          {photos.length > 1 && <View style={[s.layer, s.second, sizeOf(box)]} />}
          <View style={[s.photo, sizeOf(box)]}>
            {first && (
              <PlacePhoto
                photo={first}
                small
                cover={box}
                mode="thumb"
                spots={first.spots.map((spot) => ({ ...spot, label: '' }))}
              />
            )}
            {photos.length > 1 && (
              <Text style={s.badge}>{t.shelfSpots.photosBadge(photos.length)}</Text>
            )}
          </View>
          {hovered && <View style={[s.ring, sizeOf(box)]} />}
        </View>
        <Text numberOfLines={1} style={s.name}>
          {label}
        </Text>
        <Text numberOfLines={1} style={s.meta}>
          {t.shelfSpots.rowMeta(1, spots, count)}
        </Text>
      </Pressable>
    </Animated.View>
  );
}

/**
 * Turns the short w and h into style properties. The photo, the layers behind it and the ring all
 * use it with the same box, so they cover each other exactly before any shift.
 */
const sizeOf = ({ w, h }: { w: number; h: number }) => ({ width: w, height: h });

const useStyles = themedStyles((c) => {
  // Shared by the layers of the pile and the ring. Its top equals the padding of the stack, so an
  // unshifted layer lies right on the photo. The third layer moves 6 up and 6 to the right, which
  // uses up the room that STACK reserves; a larger shift needs a larger STACK. The const assertion
  // keeps 'absolute' a literal type, as the style types demand.
  const behind = { position: 'absolute', top: STACK, left: 0, borderRadius: Radius.inner } as const;
  return {
    dragged: { zIndex: 2, opacity: 0.92 },
    stack: { paddingTop: STACK, marginBottom: 8 },
    layer: { ...behind, borderWidth: 1, borderColor: c.surface, backgroundColor: c.track },
    second: { transform: [{ translateX: 3 }, { translateY: -3 }, { rotate: '1.5deg' }] },
    third: {
      transform: [{ translateX: 6 }, { translateY: -6 }, { rotate: '3deg' }],
      backgroundColor: c.hairline,
    },
    photo: { borderRadius: Radius.inner, overflow: 'hidden' },
    badge: {
      position: 'absolute',
      top: 6,
      right: 6,
      paddingHorizontal: 7,
      paddingVertical: 2,
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: blackA(0.6),
      fontFamily: Font.semibold,
      fontSize: 11,
      lineHeight: 15,
      color: WHITE,
    },
    ring: { ...behind, borderWidth: 3, borderColor: c.accent },
    name: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 19, color: c.ink },
    meta: { marginTop: 1, fontFamily: Font.regular, fontSize: 12, lineHeight: 16, color: c.ink3 },
  };
});
