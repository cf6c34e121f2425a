import { useState } from 'react';
import { PanResponder, StyleSheet, View } from 'react-native';

import { PHOTO_BG } from '@/constants/palette';
import { signal } from '@/lib/signal';
import { type SpotRegion } from '@/lib/spot-region';
import { useLatest } from '@/lib/use-latest';
import { heldTouch, ownTouches, touchesOnly } from '@/platform/browser-styles';
import { type PhotoSource, usePhoto } from '@/platform/photo-source';
import { Image } from '@/ui/image';

import { learnAspect, usePhotoAspect } from './photo-aspect';
import { type PhotoFrame, placePhoto, type Size, toBox } from './photo-box';
import {
  Draft,
  Highlight,
  type Moving,
  SpotBox,
  SpotHandles,
  SpotLights,
  SpotSurroundings,
  Surroundings,
} from './spot-drawing';
import {
  type MovingBox,
  type PhotoSpot,
  type SpotAsks,
  spotGestures,
  type TouchedPhoto,
} from './spot-gestures';

export interface ShelfPhotoProps extends PhotoFrame, SpotAsks {
  /** The photo's id: each photo is stored as a place. */
  photoKey: string;
  source: PhotoSource | null | undefined;
  /** A smaller picture, while the other one loads. */
  placeholder?: PhotoSource | null;
  /** The radius of the corners. With a `cover`, they aren't rounded. */
  radius?: number;
  /** `mask` darkens all but the `highlight`; in `select` spots can be tapped, in `edit` drawn too. */
  mode: 'view' | 'thumb' | 'mask' | 'select' | 'edit';
  spots?: PhotoSpot[];
  selectedId?: string | null;
  highlight?: SpotRegion | null;
  /** The size of a new spot where the user taps an empty place, as fractions of the photo. */
  lastSize?: Size | null;
  /** Darkens all but the selected spot. */
  focusSelected?: boolean;
  /** Darkens all but the spots, while none is selected. */
  focusSpots?: boolean;
}

const NO_SPOTS: PhotoSpot[] = [];

/**
 * A photo of a bookcase with its spots. Callers give and get the spots' boxes as fractions of the
 * photo, not in pixels.
 */
export function ShelfPhoto(props: ShelfPhotoProps) {
  const { photoKey, cover, radius = 12 } = props;
  const source = usePhoto(props.source ?? null);
  const small = props.placeholder?.uri === props.source?.uri ? null : (props.placeholder ?? null);
  const placeholder = usePhoto(small);
  const measured = placeholder === null ? source : placeholder;
  const photo = placePhoto(usePhotoAspect(photoKey, measured), props);

  const picture = (of: PhotoSource, transition: number) => (
    <Image
      key={of.uri}
      source={of}
      contentFit="cover"
      cachePolicy="memory-disk"
      transition={transition}
      onLoad={(event) => learnAspect(photoKey, event.source)}
      style={StyleSheet.absoluteFill}
    />
  );
  const drawn = (
    <View
      style={[
        { width: photo.w, height: photo.h },
        cover ? { position: 'absolute', left: photo.x, top: photo.y } : { marginTop: photo.y },
      ]}
    >
      <View style={[s.picture, { borderRadius: cover ? 0 : radius }]}>
        {placeholder && picture(placeholder, 0)}
        {source && picture(source, placeholder ? 150 : 0)}
      </View>
      <SpotLayer {...props} photo={photo} />
    </View>
  );
  if (!cover) return drawn;
  return <View style={[s.frame, { width: cover.w, height: cover.h }]}>{drawn}</View>;
}

/** What is drawn over the photo, and what a finger does there. */
function SpotLayer({ photo, ...props }: ShelfPhotoProps & { photo: Size }) {
  const { mode, spots = NO_SPOTS, selectedId = null, highlight, lastSize = null } = props;
  const [moving] = useState<Moving>(() => signal<MovingBox | null>(null));
  if (mode === 'mask') {
    if (!highlight) return null;
    const box = toBox(highlight, photo);
    return (
      <View style={s.untouched}>
        <Surroundings box={box} photo={photo} />
        <Highlight box={box} />
      </View>
    );
  }
  const touched = mode === 'select' || mode === 'edit';
  const selected = spots.find(({ id }) => id === selectedId);
  const focused = touched && props.focusSelected ? selected : undefined;
  const lit = props.focusSpots && !selected && mode !== 'thumb' && spots.length > 0;
  return (
    <>
      <View style={touched ? s.below : s.untouched}>
        {focused && <SpotSurroundings spot={focused} photo={photo} moving={moving} />}
        {lit && <SpotLights spots={spots} photo={photo} moving={moving} />}
        {spots.map((spot) => (
          <SpotBox
            key={spot.id}
            spot={spot}
            photo={photo}
            moving={moving}
            selected={spot === selected}
            faint={touched && !!selected && spot !== selected}
            clear={spot === focused}
            thin={mode === 'thumb'}
            onPress={touched ? () => props.onSelect?.(spot.id) : undefined}
          />
        ))}
        {mode === 'edit' && <Draft moving={moving} />}
        {mode === 'edit' && selected && (
          <SpotHandles spot={selected} photo={photo} moving={moving} />
        )}
      </View>
      {touched && (
        <TouchLayer
          on={{ ...props, edits: mode === 'edit', photo, spots, selectedId, lastSize }}
          moving={moving}
        />
      )}
    </>
  );
}

function TouchLayer({ on, moving }: { on: TouchedPhoto; moving: Moving }) {
  const latest = useLatest(on);
  const [responder] = useState(() =>
    PanResponder.create(spotGestures(() => latest.current, moving.set)),
  );
  return (
    <View
      {...touchesOnly}
      style={[StyleSheet.absoluteFill, heldTouch, on.edits && ownTouches]}
      {...responder.panHandlers}
    />
  );
}

const s = StyleSheet.create({
  frame: { overflow: 'hidden', backgroundColor: PHOTO_BG },
  picture: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: PHOTO_BG },
  untouched: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  /** The spots lie under the layer that takes the touches, but a keyboard can still reach them. */
  below: StyleSheet.absoluteFill,
});
