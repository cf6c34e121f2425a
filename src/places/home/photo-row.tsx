/*
 * Lays out a bookcase's photos in a horizontal row and turns a long-press drag into a new order of
 * ids. Each photo reports its measured size to the row, which computes from these sizes where the
 * held photo would land and where to draw the marker bar. On release the row hands the complete
 * new order to its parent and stores nothing itself, so the photos move when the parent passes
 * them back in that order. A plain tap opens the photo.
 */
import { useRef, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import { spotColor } from '@/constants/palette';
import { moved } from '@/lib/moved';
import { heldTouch } from '@/platform/browser-styles';
import { IconCamera } from '@/ui/icons';
import { KeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { LONG_PRESS_MS, type LongPressDrag, useLongPressDrag } from '@/ui/use-long-press-drag';
import { useStrings } from '@/ui/use-strings';

import { type PhotoFrame, type Size } from '../photo/photo-box';
import { PlacePhoto } from '../photo/place-photo';
import { spotLabel } from '../place-path';
import { type ShelfPicture } from '../spots/spot-board';
import { barLeft, framesOf, placeAmong } from './drop';

/**
 * Used both in the styles and in the drop calculation. The two must agree, or the computed frames
 * drift away from the photos on the screen.
 */
const GAP = 10;
/**
 * Also subtracted from the width of a single photo, so the add button and that photo fit side by
 * side.
 */
const ADD_WIDTH = 96;

interface PhotoRowProps {
  photos: ShelfPicture[];
  /** The width of the sheet's content. */
  width: number;
  /** True in a low window, where the photos are smaller. */
  short: boolean;
  canEdit: boolean;
  onPhoto: (id: string) => void;
  onAddPhoto: () => void;
  /**
   * Receives the ids of all photos in their new order, and isn't called when a drop changes
   * nothing.
   */
  onReorder: (ids: string[]) => void;
}

/** A bookcase's photos side by side; one that is held can be dragged to another place. */
export function PhotoRow({ photos, width, short, canEdit, ...props }: PhotoRowProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  // Sizes by photo id, filled in as the photos are laid out. A ref is enough, because they are
  // read during a drag and don't affect the rendering.
  const sizes = useRef(new Map<string, Size>());
  // The bar's left edge within the photos' container, or null when no bar is shown.
  const [bar, setBar] = useState<number | null>(null);
  const order = photos.map(({ id }) => id);
  // The latest landing place. It is a ref so that onEnd reads the value of the last move without
  // waiting for a render.
  const place = useRef<number | null>(null);
  const drag = useLongPressDrag({
    onMove(id, dx) {
      const frames = framesOf(order, sizes.current, GAP);
      place.current = placeAmong(order, frames, id, dx);
      setBar(barLeft(order, frames, id, place.current));
    },
    onEnd(id, cancelled) {
      // The place is taken and cleared before any return, so a later drag that ends without moving
      // can't reuse it. A null index means that no place was found, and the order stays.
      const index = place.current;
      place.current = null;
      setBar(null);
      if (cancelled || index === null) return false;
      const next = moved(order, order.indexOf(id), index);
      // Compares the orders as text: if a, b, c is again a, b, c after the drop, both sides join
      // to "a,b,c" and the parent isn't troubled with a needless save.
      if (next.join() === order.join()) return false;
      props.onReorder(next);
      return true;
    },
  });

  const several = photos.length > 1;
  // Several photos are limited by height alone, since the row scrolls. A single photo must fit the
  // width: at a width of 345 an editor's photo gets 345 - (96 + 10) = 239, and a reader's the full
  // 345.
  const frame: PhotoFrame = several
    ? { width: Infinity, maxHeight: short ? 190 : 230 }
    : { width: width - (canEdit ? ADD_WIDTH + GAP : 0), maxHeight: short ? 220 : 280 };
  return (
    <KeepSwipe enabled={several} style={s.row}>
      <ScrollView
        horizontal
        scrollEnabled={drag.dragId === null}
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={s.content}
      >
        {canEdit && (
          <Pressable accessibilityRole="button" onPress={props.onAddPhoto} style={s.add}>
            <View style={s.camera}>
              <IconCamera size={20} color={c.onAccent} />
            </View>
            <Text style={s.addLabel}>{t.shelfSpots.addPhoto}</Text>
          </Pressable>
        )}
        <View {...drag.panHandlers} style={s.photos}>
          {photos.map((photo, at) => (
            <RowPhoto
              key={photo.id}
              photo={photo}
              label={t.shelfSpots.photoOf(at + 1, photos.length)}
              frame={frame}
              drag={drag}
              moves={canEdit && several}
              onPress={() => props.onPhoto(photo.id)}
              onSize={(size) => sizes.current.set(photo.id, size)}
            />
          ))}
          {bar !== null && <View style={[s.bar, { left: bar }]} />}
        </View>
      </ScrollView>
    </KeepSwipe>
  );
}

interface RowPhotoProps {
  photo: ShelfPicture;
  label: string;
  frame: PhotoFrame;
  drag: LongPressDrag;
  /**
   * Decides whether a long press starts a drag. It is false for readers and for a lone photo,
   * which has nowhere to go.
   */
  moves: boolean;
  onPress: () => void;
  onSize: (size: Size) => void;
}

/**
 * One photo of the row, which follows the finger while it is held. The long press starts the
 * shared drag, and the pan handlers on the row's container take the movement from there.
 */
function RowPhoto({ photo, label, frame, drag, moves, onPress, onSize }: RowPhotoProps) {
  const s = useStyles();
  const t = useStrings();
  const dragged = drag.dragId === photo.id;
  const { x } = drag.xy;
  // Only the held photo reads the shared offset, and only sideways, as the row has one line. The
  // empty transform puts the photo back in its place when the drag is over.
  const following = useAnimatedStyle(() =>
    dragged ? { transform: [{ translateX: x.get() }, { scale: 1.03 }] } : { transform: [] },
  );
  return (
    <Animated.View
      onLayout={({ nativeEvent: { layout } }) => onSize({ w: layout.width, h: layout.height })}
      style={[dragged && s.dragged, following]}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={label}
        delayLongPress={LONG_PRESS_MS}
        onPress={onPress}
        // Without a handler for long presses, browsers open their own menu for the picture.
        onLongPress={() => moves && drag.start(photo.id)}
        onPressOut={drag.onPressOut}
        style={heldTouch}
      >
        <PlacePhoto
          {...frame}
          photo={photo}
          mode="view"
          spots={photo.spots.map((spot) => ({
            id: spot.id,
            region: spot.region,
            label: spotLabel(spot, t),
            color: spotColor(spot.ordinal),
          }))}
        />
      </Pressable>
    </Animated.View>
  );
}

/**
 * The row's margins of -24 and the content's padding of 24 cancel each other: the first item lines
 * up with the text above, yet photos can scroll out to 24 further on both sides. The bar is
 * positioned inside the photos' container, so its offset doesn't include the add button.
 */
const useStyles = themedStyles((c) => ({
  row: { marginHorizontal: -24, marginTop: 16 },
  content: { gap: GAP, paddingHorizontal: 24 },
  photos: { flexDirection: 'row', alignItems: 'flex-start', gap: GAP },
  dragged: { zIndex: 2, opacity: 0.92 },
  bar: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    width: 3,
    borderRadius: 1.5,
    backgroundColor: c.accent,
  },
  add: {
    width: ADD_WIDTH,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    paddingHorizontal: 8,
    borderRadius: Radius.chip,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: c.chevron,
  },
  camera: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: c.accent,
  },
  addLabel: {
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink2,
    textAlign: 'center',
  },
}));
