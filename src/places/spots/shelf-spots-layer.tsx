/*
 * Shows one bookcase's photos full screen and connects them with the header, the hints and the
 * slot at the bottom. The outer component decides whether anything is open and gives each opening
 * its own key; the inner one gets a single `layer` object from `useSpotLayer` and hands it to the
 * parts. Gestures on the photo go to `layer.board`, whose state comes back through `layer` and
 * redraws them. While a spot is being named, the photo moves up and much of the header is hidden.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { PHOTO_BG } from '@/constants/palette';
import { ForcedScheme } from '@/lib/scheme';
import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { LIFT } from '@/ui/capsule';
import { FadeLayer } from '@/ui/fade-layer';
import { Gradient } from '@/ui/gradient';
import { PageState } from '@/ui/page-state';
import { useStrings } from '@/ui/use-strings';

import { photoAspect } from '../photo/photo-aspect';
import { placePhoto, type Size } from '../photo/photo-box';
import { PlacePhoto } from '../photo/place-photo';
import { BottomSlot } from './bottom-slot';
import { BELOW_HEAD, PhotoHints } from './photo-hints';
import { SpotsHeader } from './spots-header';
import { type SpotLayer, type SpotLayerInput, useSpotLayer } from './use-spot-layer';

export type { LocationPick } from './spot-board';

/**
 * Where the photo's area starts below the safe area. The header's row ends at 8 + 44 = 52, so 4
 * remain between them.
 */
const HEAD = 56;
/**
 * Height set aside for the name dock when a spot is centred above it. By its styles the dock needs
 * at least 12 + 48 + 6 + 16 + 12 = 94 with the keyboard up, so a taller dock needs a larger number
 * here.
 */
const NAME_DOCK = 104;

interface ShelfSpotsLayerProps extends Omit<SpotLayerInput, 'shelfId'> {
  visible: boolean;
  /**
   * Null draws nothing, even when `visible` is true.
   */
  shelfId: string | null;
  pickLabel?: (place: string) => string;
  /** Photographs one more part of the bookcase. */
  onAddPhoto?: (shelfId: string) => void;
}

/** The photos of one bookcase over the whole screen, with the spots where books stand. */
export function ShelfSpotsLayer({ visible, shelfId, ...props }: ShelfSpotsLayerProps) {
  // Part of the key below, so a change of scope discards the open layer and its state.
  const family = useSignal(scopeEpoch);
  const [opening, setOpening] = useState({ visible, times: 0 });
  // Setting state while rendering makes React render again at once, before any child; the
  // condition ends the loop. The count rises on closing too: closed 0, opened 1, closed 2, opened
  // 3, so no two openings share a key.
  if (visible !== opening.visible) setOpening({ visible, times: opening.times + 1 });
  // Must stay below the hooks, which have to run on every render.
  if (!visible || !shelfId) return null;
  return <OpenLayer key={`${family} ${opening.times} ${shelfId}`} {...props} shelfId={shelfId} />;
}

/**
 * Narrows `shelfId` to a string, which the check for null above has made sure of.
 */
type OpenLayerProps = Omit<ShelfSpotsLayerProps, 'visible'> & { shelfId: string };

function OpenLayer({ pickLabel, onAddPhoto, ...input }: OpenLayerProps) {
  const t = useStrings();
  const layer = useSpotLayer(input);
  const { board, state, named } = layer;
  const { bookcase, error } = state;
  // A single photo needs no strip to switch between, so the list stays empty then, as it does
  // before the bookcase has loaded.
  const photos = bookcase && bookcase.photos.length > 1 ? bookcase.photos : [];
  // The message at the end covers two cases: null means the bookcase is gone, undefined with an
  // error means it never loaded. If a later load fails, the photos already there stay on screen.
  // `board.open` serves as the retry.
  return (
    <FadeLayer visible color={PHOTO_BG} onBack={layer.leave}>
      <ForcedScheme value="dark">
        <Photo layer={layer} />
        {!named && (
          <View style={s.shade}>
            <Gradient color="#000000" stops={[0, 0.5]} />
          </View>
        )}
        <SpotsHeader
          title={bookcase ? bookcase.name || t.locationUnnamed : ''}
          onBack={layer.leave}
          photos={named ? [] : photos}
          current={layer.picture}
          onPhoto={board.show}
          onHold={layer.removePicture}
          onAdd={
            onAddPhoto && layer.canEdit && !named && bookcase !== null
              ? () => onAddPhoto(input.shelfId)
              : undefined
          }
        />
        <PhotoHints layer={layer} />
        <BottomSlot layer={layer} pickLabel={pickLabel} />
        {(bookcase === null || (!bookcase && !!error)) && (
          <View style={s.failed}>
            <PageState
              embedded
              of={{ data: bookcase, error, loading: false, reload: board.open }}
              gone={t.shelfSpots.shelfGone}
            />
          </View>
        )}
      </ForcedScheme>
    </FadeLayer>
  );
}

/** The photo with its spots. It moves up so that the keyboard doesn't hide the spot to be named. */
function Photo({ layer }: { layer: SpotLayer }) {
  const { shelfSpots: t } = useStrings();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const { board, state, picture, selected, named, keyboard } = layer;
  if (!picture) return null;

  const top = insets.top + HEAD;
  const area = { w: window.width, h: window.height - top };
  // Middle of the strip left free between header and dock, measured from the area's top. With an
  // area of 694 and a keyboard of 300, the strip runs from 8 to 290, so this is 149.
  const middle = (BELOW_HEAD - HEAD + area.h - keyboard - NAME_DOCK) / 2;
  // A spot whose middle is at 400 gives 149 - 400 = -251 and moves up by 251. One at 100 gives
  // +49, which `Math.min` below turns into 0, because the photo never has to move down.
  const lift = named && keyboard > 0 ? middle - middleOf(named.region, picture.id, area) : 0;
  return (
    <View style={[s.area, { top }]}>
      <Lifted by={Math.min(0, lift)}>
        <PlacePhoto
          key={picture.id}
          photo={picture}
          cover={area}
          fit="contain"
          mode={layer.canEdit ? 'edit' : 'select'}
          focusSelected
          focusSpots={layer.picks && !selected}
          selectedId={state.selectedId}
          lastSize={state.lastSize}
          spots={picture.spots.map((spot) => ({
            id: spot.id,
            region: spot.region,
            label: layer.labelOf(spot),
          }))}
          onSelect={board.tap}
          onCreate={board.create}
          onChange={board.move}
          onLongPress={board.beginNaming}
          onTapWithoutSize={() => layer.showTip(t.coachTitle)}
        />
      </Lifted>
    </View>
  );
}

/** How far down in the area the spot's middle is. */
function middleOf({ y, h }: { y: number; h: number }, photoId: string, area: Size): number {
  // Must use the same cover and fit as the `PlacePhoto` above, or the result misses the drawn
  // spot. Regions are fractions of the photo: at y 0.5 and h 0.2, on a photo 500 high that starts
  // at 97, the middle is 97 + 0.6 * 500 = 397.
  const photo = placePhoto(photoAspect(photoId), { cover: area, fit: 'contain' });
  return photo.y + (y + h / 2) * photo.h;
}

function Lifted({ by, children }: { by: number; children: ReactNode }) {
  const lift = useSharedValue(by);
  // Runs after each change of `by`, so the photo glides to its new place and back to 0 once the
  // naming ends.
  useEffect(() => lift.set(withTiming(by, LIFT)), [by, lift]);
  const style = useAnimatedStyle(() => ({ transform: [{ translateY: lift.get() }] }));
  return <Animated.View style={style}>{children}</Animated.View>;
}

/**
 * `area` clips its content, so a lifted photo is cut off at the area's top instead of sliding
 * under the header. `failed` fills the screen but lets touches beside its message through, which
 * keeps the back button usable.
 */
const s = StyleSheet.create({
  area: { position: 'absolute', left: 0, right: 0, bottom: 0, overflow: 'hidden' },
  shade: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 200,
    pointerEvents: 'none',
  },
  failed: { ...StyleSheet.absoluteFill, justifyContent: 'center', pointerEvents: 'box-none' },
});
