import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { errorText } from '@/api/errors';
import { blackA, DARK, PHOTO_BG, WHITE, whiteA } from '@/constants/palette';
import { ForcedScheme } from '@/lib/scheme';
import { useSignal } from '@/lib/signal';
import { useAction } from '@/lib/use-action';
import { useLatest } from '@/lib/use-latest';
import { CapsuleButton, FloatingCapsule, LIFT } from '@/ui/capsule';
import { dismissKeyboard } from '@/ui/dismiss-keyboard';
import { FadeLayer } from '@/ui/fade-layer';
import { Gradient } from '@/ui/gradient';
import { PageState } from '@/ui/page-state';
import { Text } from '@/ui/text';
import { Font, Radius } from '@/ui/theme';
import { useKeyboardHeight } from '@/ui/use-keyboard-height';
import { useStrings } from '@/ui/use-strings';

import { isSure } from '../is-sure';
import { photoAspect } from '../photo/photo-aspect';
import { placePhoto, type Size } from '../photo/photo-box';
import { PlacePhoto } from '../photo/place-photo';
import { spotLabel } from '../place-path';
import { NameDock } from './name-dock';
import {
  canDeletePicture,
  type LocationPick,
  pictureOn,
  selectedSpot,
  type ShelfPicture,
  type ShelfSpot,
  spotBoard,
} from './spot-board';
import { SpotCard } from './spot-card';
import { SpotsHeader } from './spots-header';
import { useTip } from './use-tip';

export type { LocationPick } from './spot-board';

const HEAD = 56;
/** Where the photo may be covered by what is told, and by the field for a name. */
const BELOW_HEAD = 64;
const DOCK = 104;

interface ShelfSpotsLayerProps {
  visible: boolean;
  shelfId: string | null;
  initialPhotoId?: string | null;
  /** Is selected from the start. */
  initialSpotId?: string | null;
  /** A change opens the layer anew. */
  reloadKey?: number;
  /** `pick` asks where something goes; in `manage` the spots themselves are looked after. */
  mode: 'pick' | 'manage';
  pickLabel?: (place: string) => string;
  canEdit: boolean;
  onPick?: (pick: LocationPick) => void;
  onBack: () => void;
  /** Photographs one more part of the bookcase. */
  onAddPhoto?: (shelfId: string) => void;
  /** Something was stored. */
  onChanged?: () => void;
}

/** The photos of one bookcase over the whole screen, with the spots where books stand. */
export function ShelfSpotsLayer({ visible, shelfId, ...props }: ShelfSpotsLayerProps) {
  const [opening, setOpening] = useState({ visible, times: 0 });
  if (visible !== opening.visible) setOpening({ visible, times: opening.times + 1 });
  if (!visible || !shelfId) return null;
  return <OpenLayer key={`${opening.times} ${shelfId}`} {...props} shelfId={shelfId} />;
}

type OpenLayerProps = Omit<ShelfSpotsLayerProps, 'visible' | 'shelfId'> & { shelfId: string };

function OpenLayer({ shelfId, mode, canEdit, reloadKey = 0, ...props }: OpenLayerProps) {
  const t = useStrings();
  const { shelfSpots: words } = t;
  const { tip, showTip } = useTip();
  const options = useLatest({
    shelfId,
    canEdit,
    photoId: props.initialPhotoId ?? null,
    spotId: props.initialSpotId ?? null,
    onChanged: () => props.onChanged?.(),
    onFail: (error: unknown) => showTip(errorText(error)),
  });
  const [board] = useState(() => spotBoard(() => options.current));
  const state = useSignal(board.state);
  useEffect(() => void board.open(), [board, reloadKey]);

  const { bookcase } = state;
  const picture = pictureOn(state);
  const selected = selectedSpot(state);
  const naming = state.naming && !!selected;
  const typed = state.typed ?? selected?.name ?? '';
  const labelOf = (spot: ShelfSpot) =>
    spotLabel(spot === selected ? { ...spot, name: typed.trim() } : spot, t);

  const finishName = () => {
    dismissKeyboard();
    void board.saveName();
  };
  const keyboard = useNamingKeyboard(naming, finishName);

  const picks = mode === 'pick';
  const pick = useAction(async (live, whole: boolean) => {
    const place = await board.pick(whole, t);
    if (place && live()) props.onPick?.(place);
  });
  const removeSpot = useAction(async (live, spot: ShelfSpot) => {
    const label = spotLabel(spot, t);
    const { removeAsk, removeSub, remove, removedToast } = words;
    const text = removeSub(spot.count);
    const asks = { title: removeAsk(label), text, label: remove, kind: 'destructive' } as const;
    const sure = spot.count === 0 || (await isSure(asks));
    if (!sure || !live()) return;
    dismissKeyboard();
    if (await board.deleteSpot(spot.id)) showTip(removedToast(label));
  });
  const removePicture = useAction(async (live, { id, own, spots }: ShelfPicture) => {
    const books = spots.reduce((sum, { count }) => sum + count, own);
    const { removePhoto, removePhotoSub, remove } = words;
    const text = removePhotoSub(books);
    const sure = await isSure({ title: removePhoto, text, label: remove, kind: 'destructive' });
    if (sure && live()) await board.deletePicture(id);
  });
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const top = insets.top + HEAD;
  const area = { w: window.width, h: window.height - top };
  const free = { from: BELOW_HEAD - HEAD, to: area.h - keyboard - DOCK };
  const lift = naming && keyboard > 0 ? liftFor(selected, photoAspect(picture!.id), area, free) : 0;

  const hasSpots = !!picture && picture.spots.length > 0;
  const chooses = picks && hasSpots && !selected;
  const { onAddPhoto } = props;
  const addPhoto = canEdit && onAddPhoto ? () => onAddPhoto(shelfId) : undefined;
  const deletable = !picks && canEdit && canDeletePicture(state) ? picture : undefined;
  const places = hasSpots && state.lastSize && canEdit && !selected && !tip;

  const bottomSlot = () => {
    if (naming) {
      return (
        <NameDock
          key={selected.id}
          name={typed}
          unnamed={words.spotN(selected.ordinal)}
          keyboard={keyboard}
          onName={board.type}
          onDone={finishName}
          onDelete={() => removeSpot.run(selected)}
        />
      );
    }
    if (selected) {
      const label = labelOf(selected);
      const pickLabel = props.pickLabel ?? words.pickAt;
      return (
        <SpotCard
          label={label}
          books={selected.count}
          onRename={canEdit ? () => board.beginNaming(selected.id) : undefined}
          onDelete={canEdit ? () => removeSpot.run(selected) : undefined}
          pick={
            picks
              ? {
                  label: pickLabel(label),
                  busy: pick.busy,
                  onSpot: () => pick.run(false),
                  onWhole: () => pick.run(true),
                }
              : undefined
          }
        />
      );
    }
    if (!picture) return null;
    if (picks) {
      return (
        <FloatingCapsule>
          <CapsuleButton
            tone="light"
            icon="check"
            label={words.wholePlace}
            busy={pick.busy}
            onPress={() => pick.run(true)}
          />
        </FloatingCapsule>
      );
    }
    if (deletable) {
      return (
        <Pressable
          accessibilityRole="button"
          hitSlop={10}
          onPress={() => removePicture.run(deletable)}
          style={[s.atBottom, { bottom: insets.bottom + 24 }]}
        >
          <Text style={s.removePhoto}>{words.removePhoto}</Text>
        </Pressable>
      );
    }
    if (canEdit) return null;
    return (
      <Text style={[s.atBottom, s.readOnly, { bottom: insets.bottom + 28 }]}>{words.readOnly}</Text>
    );
  };

  return (
    <FadeLayer visible color={PHOTO_BG} onBack={naming ? finishName : props.onBack}>
      <ForcedScheme value="dark">
        <View style={[s.area, { top }]}>
          {picture && (
            <Lifted by={lift}>
              <PlacePhoto
                key={picture.id}
                photo={picture}
                cover={area}
                fit="contain"
                mode={canEdit ? 'edit' : 'select'}
                focusSelected
                focusSpots={chooses}
                selectedId={state.selectedId}
                lastSize={state.lastSize}
                spots={picture.spots.map((spot) => ({
                  id: spot.id,
                  region: spot.region,
                  label: labelOf(spot),
                }))}
                onSelect={board.tap}
                onCreate={board.create}
                onChange={board.move}
                onLongPress={board.beginNaming}
                onTapWithoutSize={() => showTip(words.coachTitle)}
              />
            </Lifted>
          )}
        </View>
        {!naming && (
          <View style={s.bottomShade}>
            <Gradient color="#000000" stops={[0, 0.5]} />
          </View>
        )}
        <SpotsHeader
          title={bookcase === undefined ? '' : bookcase?.name || t.locationUnnamed}
          onBack={naming ? finishName : props.onBack}
          photos={bookcase && !naming && bookcase.photos.length > 1 ? bookcase.photos : []}
          current={picture}
          onPhoto={board.show}
          onHold={deletable && (() => removePicture.run(deletable))}
          onAdd={naming ? undefined : addPhoto}
        />
        {(tip || chooses) && (
          <View style={[s.tipLine, { top: insets.top + BELOW_HEAD }]}>
            <Text accessibilityLiveRegion="polite" style={s.tip}>
              {tip ?? words.pickPrompt}
            </Text>
          </View>
        )}
        {canEdit && picture && !hasSpots && (
          <View style={[s.coach, { top: window.height * 0.46 }]}>
            <View style={s.coachCard}>
              <View style={s.coachGlyph} />
              <Text style={s.coachText}>{words.coachTitle}</Text>
            </View>
          </View>
        )}
        {places && (
          <Text style={[s.atBottom, s.hint, { bottom: insets.bottom + (picks ? 108 : 28) }]}>
            {words.tapHint}
          </Text>
        )}
        {bottomSlot()}
        {bookcase === undefined && !!state.error && (
          <View style={s.failed}>
            <PageState
              embedded
              of={{ data: undefined, error: state.error, loading: false, reload: board.open }}
            />
          </View>
        )}
      </ForcedScheme>
    </FadeLayer>
  );
}

/** Puts the spot in the middle of what the keyboard leaves free, but never moves the photo down. */
function liftFor(
  { region: { y, h } }: ShelfSpot,
  aspect: number,
  area: Size,
  free: { from: number; to: number },
): number {
  const photo = placePhoto(aspect, { cover: area, fit: 'contain' });
  return Math.min(0, (free.from + free.to) / 2 - (photo.y + (y + h / 2) * photo.h));
}

function Lifted({ by, children }: { by: number; children: ReactNode }) {
  const lift = useSharedValue(by);
  useEffect(() => lift.set(withTiming(by, LIFT)), [by, lift]);
  const style = useAnimatedStyle(() => ({ transform: [{ translateY: lift.get() }] }));
  return <Animated.View style={style}>{children}</Animated.View>;
}

/** The keyboard's height; once it is put away, the name is done. */
function useNamingKeyboard(naming: boolean, onHidden: () => void): number {
  const height = useKeyboardHeight();
  const before = useRef(0);
  const latest = useLatest(onHidden);
  useEffect(() => {
    if (naming && before.current > 0 && height === 0) latest.current();
    before.current = height;
  }, [height, naming, latest]);
  return height;
}

const s = StyleSheet.create({
  area: { position: 'absolute', left: 0, right: 0, bottom: 0, overflow: 'hidden' },
  bottomShade: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 200,
    pointerEvents: 'none',
  },
  tipLine: {
    position: 'absolute',
    left: 24,
    right: 24,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  tip: {
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: 18,
    overflow: 'hidden',
    backgroundColor: blackA(0.7),
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: WHITE,
    textAlign: 'center',
  },
  coach: { position: 'absolute', left: 32, right: 32, alignItems: 'center', pointerEvents: 'none' },
  coachCard: {
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 24,
    paddingVertical: 18,
    borderRadius: Radius.card,
    backgroundColor: blackA(0.72),
  },
  coachGlyph: {
    width: 30,
    height: 24,
    borderWidth: 2,
    borderStyle: 'dashed',
    borderRadius: 5,
    borderColor: DARK.accent,
  },
  coachText: {
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: WHITE,
    textAlign: 'center',
  },
  atBottom: { position: 'absolute', left: 24, right: 24, alignItems: 'center' },
  removePhoto: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: DARK.danger },
  readOnly: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: whiteA(0.8),
    textAlign: 'center',
  },
  hint: {
    pointerEvents: 'none',
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: whiteA(0.86),
    textAlign: 'center',
  },
  failed: { ...StyleSheet.absoluteFill, justifyContent: 'center', pointerEvents: 'box-none' },
});
