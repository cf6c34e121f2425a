/*
 * Draws what lies over a shelf photo: the spots' boxes with their labels, the handles of the
 * selected one, the box being drawn, and the dark areas that set spots off. Stored regions are
 * fractions of the photo and become pixels through `toBox`. The box under a finger comes from the
 * shared `moving` signal instead, so a drag shows while the spots themselves stay as they are.
 * `useBoxNow` reads that signal for one spot, while `SpotLights` and `Draft` read it whole;
 * nothing here writes to it.
 */
import { useId, useSyncExternalStore } from 'react';
import { Pressable, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Defs, Mask, Rect } from 'react-native-svg';

import { blackA, hexA, LIGHT, WHITE } from '@/constants/palette';
import { type Signal, useSignal } from '@/lib/signal';
import { asChosen } from '@/platform/as-chosen';
import { Text } from '@/ui/text';
import { Font } from '@/ui/theme';

import { type Box, type Size, snapped, toBox } from './photo-box';
import { cornersOf, type MovingBox, type PhotoSpot } from './spot-gestures';

export type Moving = Signal<MovingBox | null>;

/**
 * Shared by the bands and the masked layer, so that both ways of darkening look the same.
 */
const DIM = blackA(0.55);
const CORNER = 6;
const TAG_HEIGHT = 20;
const TAG_ROOM = 90;
const HANDLE = 14;

const at = ({ x, y, w, h }: Box): ViewStyle => ({
  position: 'absolute',
  left: x,
  top: y,
  width: w,
  height: h,
});

/** Where the spot is right now. While a finger moves a spot, only that one is drawn again. */
function useBoxNow(spot: PhotoSpot, photo: Size, moving: Moving): Box {
  // React compares snapshots by identity, so this hands out the box that the signal holds, or
  // null, and never builds a new one. For a spot that isn't moving it stays null, and a move
  // elsewhere causes no redraw. The stored region is converted outside, because `toBox` makes a
  // new object each time.
  const live = () => {
    const now = moving.get();
    return now?.id === spot.id ? now.box : null;
  };
  return useSyncExternalStore(moving.subscribe, live, live) ?? toBox(spot.region, photo);
}

/** Everything around the box is dark. */
export function Surroundings({ box, photo }: { box: Box; photo: Size }) {
  const { x, y, w, h } = snapped(box);
  // The side bands are only as high as the box, since translucent bands that overlapped would be
  // darker there. In a photo of 200 by 400, a box at 20, 200 of 100 by 100 gets bands 200 and 100
  // high above and below, and 20 and 80 wide beside it. A fractional photo size is rounded up, so
  // that its last part of a pixel is covered too.
  const bands = [
    { left: 0, top: 0, right: 0, height: y },
    { left: 0, top: y + h, right: 0, height: Math.ceil(photo.h) - y - h },
    { left: 0, top: y, width: x, height: h },
    { left: x + w, top: y, width: Math.ceil(photo.w) - x - w, height: h },
  ];
  // A box that reaches beyond the photo gives a negative side, such as a height of -5 for a `y` of
  // -5, which becomes 0. The first two bands have no width, as their left and right edges stretch
  // them.
  return bands.map(({ height, width, ...edges }, band) => (
    <View
      key={band}
      style={[
        s.band,
        edges,
        { height: Math.max(0, height) },
        width !== undefined && { width: Math.max(0, width) },
      ]}
    />
  ));
}

interface SpotProps {
  spot: PhotoSpot;
  photo: Size;
  moving: Moving;
}

export const SpotSurroundings = ({ spot, photo, moving }: SpotProps) => (
  <Surroundings box={useBoxNow(spot, photo, moving)} photo={photo} />
);

export const Highlight = ({ box }: { box: Box }) => (
  <View style={[s.highlight, at(snapped(box))]} />
);

/** Everything but the spots is dark. */
export function SpotLights({
  spots,
  photo,
  moving,
}: {
  spots: PhotoSpot[];
  photo: Size;
  moving: Moving;
}) {
  // The mask is found by its id, so each drawing needs its own.
  const mask = useId();
  // One mask holds all boxes, so here every move redraws the whole layer.
  const now = useSignal(moving);
  const boxes = spots.map(({ id, region }) => (now?.id === id ? now.box : toBox(region, photo)));
  // A new spot isn't in `spots` yet, so its box is added. `map` made this array, so the caller's
  // list is left alone.
  if (now && !now.id) boxes.push(now.box);
  // White parts of the mask keep the dark layer and black parts cut it out. Spots that overlap are
  // cut from the same mask, so they stay clear where they meet.
  return (
    <Svg width={photo.w} height={photo.h} style={s.lights}>
      <Defs>
        <Mask id={mask}>
          <Rect width={photo.w} height={photo.h} fill={WHITE} />
          {boxes.map(({ x, y, w, h }, index) => (
            <Rect key={index} x={x} y={y} width={w} height={h} rx={CORNER} fill="#000000" />
          ))}
        </Mask>
      </Defs>
      <Rect width={photo.w} height={photo.h} fill={DIM} mask={`url(#${mask})`} />
    </Svg>
  );
}

interface SpotBoxProps extends SpotProps {
  selected: boolean;
  /** Another spot is selected. */
  faint: boolean;
  /** True when everything around this spot is dark. The spot itself is then not tinted. */
  clear: boolean;
  thin: boolean;
  /** For keyboards and screen readers. Touches go to the layer above. */
  onPress?: () => void;
}

export function SpotBox({ spot, photo, moving, onPress, ...look }: SpotBoxProps) {
  const { selected, faint, clear, thin } = look;
  const { label, color = LIGHT.accent } = spot;
  const box = useBoxNow(spot, photo, moving);
  // This asks `spot.color`, because `color` has its default by now and no longer tells whether the
  // spot has its own.
  const strong = spot.color ? 0.3 : 0.28;
  const weak = spot.color ? 0.18 : 0.16;
  const drawing = (
    <>
      <View
        style={[
          s.box,
          {
            borderColor: color,
            borderWidth: thin ? 1.2 : selected ? 3 : 2,
            borderRadius: thin ? 3 : CORNER,
            backgroundColor: clear ? undefined : hexA(color, selected ? strong : weak),
          },
        ]}
      />
      {!thin && !!label && !spot.color && <Tag label={label} box={box} photo={photo} />}
    </>
  );
  const style = [at(box), faint && s.faint];
  if (!onPress) return <View style={style}>{drawing}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      {...asChosen(selected)}
      onPress={onPress}
      style={style}
    >
      {drawing}
    </Pressable>
  );
}

/** The spot's label, on the box's upper edge, or inside a box that is at the top of the photo. */
function Tag({ label, box, photo }: { label: string; box: Box; photo: Size }) {
  // A label above the box needs about 20 pixels, so a box at a `y` of 12 gets it inside. In a
  // photo 200 wide, a box at an `x` of 120 leaves 80, less than `TAG_ROOM`, and the label is
  // aligned to the right edge.
  const inside = box.y < TAG_HEIGHT;
  const edge = inside ? 2 : -2;
  // A box near the photo's right edge leaves the label no room there, so it extends to the left.
  const side: ViewStyle =
    photo.w - box.x < TAG_ROOM ? { right: edge, justifyContent: 'flex-end' } : { left: edge };
  return (
    <View style={[s.tagLine, side, inside ? { top: 2 } : { bottom: '100%' }]}>
      <Text numberOfLines={1} style={s.tag}>
        {label}
      </Text>
    </View>
  );
}

/**
 * Half a handle is taken off to centre it: a corner at 120, 200 puts it at 113, 193.
 */
export const SpotHandles = ({ spot, photo, moving }: SpotProps) =>
  cornersOf(useBoxNow(spot, photo, moving)).map(([x, y], corner) => (
    <View key={corner} style={[s.handle, { left: x - HANDLE / 2, top: y - HANDLE / 2 }]} />
  ));

/**
 * A box with an id belongs to an existing spot, which `SpotBox` draws.
 */
export function Draft({ moving }: { moving: Moving }) {
  const now = useSignal(moving);
  return now && !now.id ? <View style={[s.draft, at(now.box)]} /> : null;
}

const s = StyleSheet.create({
  band: { position: 'absolute', backgroundColor: DIM },
  highlight: { borderWidth: 2.5, borderRadius: CORNER, borderColor: LIGHT.accent },
  lights: { position: 'absolute', left: 0, top: 0 },
  box: StyleSheet.absoluteFill,
  faint: { opacity: 0.5 },
  tagLine: { position: 'absolute', width: 200, flexDirection: 'row' },
  tag: {
    maxWidth: 200,
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 5,
    overflow: 'hidden',
    backgroundColor: LIGHT.accent,
    color: LIGHT.ink,
    fontFamily: Font.bold,
    fontSize: 11,
    lineHeight: 14,
  },
  handle: {
    position: 'absolute',
    width: HANDLE,
    height: HANDLE,
    borderRadius: HANDLE / 2,
    borderWidth: 2.5,
    borderColor: LIGHT.accent,
    backgroundColor: WHITE,
  },
  draft: {
    borderWidth: 2,
    borderStyle: 'dashed',
    borderRadius: CORNER,
    borderColor: LIGHT.accent,
    backgroundColor: hexA(LIGHT.accent, 0.28),
  },
});
