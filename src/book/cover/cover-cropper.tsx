/*
 * Lets the user frame a cover in a photo and hands the result to the caller as a crop. There are
 * two ways to do it, dragging four corners or moving the photo under a frame, and each keeps its
 * own state while the other is in use. Layout gives the canvas its size, from which the photo's
 * scale and the frame follow; touches are converted to canvas coordinates and sent to the way in
 * use. Confirming reads that way's state and computes the crop against the photo's own size.
 */
import { useState } from 'react';
import {
  ActivityIndicator,
  type GestureResponderEvent,
  type LayoutRectangle,
  Pressable,
  StyleSheet,
  View,
} from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { clipped, ownTouches } from '@/platform/browser-styles';
import { CapsuleButton, FloatingCapsule, FloatingCapsuleInset } from '@/ui/capsule';
import { useOverlayLock } from '@/ui/overlay';
import { Text } from '@/ui/text';
import { Column, Font, PHOTO_BG, Radius, themedStyles, useColors, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';
import { WindowLayer } from '@/ui/window-layer';

import { FRAME, FRAME_START, frameCrop, frameIn, seenRect } from './crop-frame';
import {
  type CornerQuad,
  type CoverCrop,
  defaultQuad,
  quadToCropRect,
  sameQuad,
} from './crop-quad';
import { FreeCrop, Loupe, useCorners } from './free-crop';
import { ShelfCrop, useFramed } from './shelf-crop';

/** Room around the photo, so that a finger can take its corners. */
const MARGIN = 44;
/**
 * Corners that differ by no more than this rounding margin count as unmoved.
 */
const UNMOVED = 0.001;

/**
 * In 'free' the corners move over a still photo; in 'shelf' the photo moves under a still frame.
 */
type Mode = 'free' | 'shelf';

interface CoverCropperProps {
  visible: boolean;
  /** Null while the photo is still being prepared. */
  uri: string | null;
  /** Of the photo, in pixels. */
  width: number;
  height: number;
  /** Shows the layer before there is a photo. */
  loading?: boolean;
  /**
   * The corners to start from; without them the default ones are used.
   */
  initialQuad?: CornerQuad | null;
  /** The cover has been cut before, so it can only be confirmed once something has changed. */
  isReEdit?: boolean;
  /**
   * If false, the mode buttons are left out. As the cropper starts in 'free', the other mode is
   * then out of reach.
   */
  allowShelfMode?: boolean;
  /** After the title, in brackets. */
  stepLabel?: string;
  onCancel: () => void;
  /** The caller hides the layer. */
  onConfirm: (crop: CoverCrop) => void;
}

/** Frames a cover inside a photo: by its four corners, or under a frame of a cover's shape. */
export function CoverCropper(props: CoverCropperProps) {
  const { visible, uri, loading = false, onCancel } = props;
  // Being visible is not enough: without a photo, and with none on its way, nothing is drawn.
  const isShown = visible && (!!uri || loading);
  // Has to stand before the early return, because React needs the same hooks in the same order on
  // every render.
  useOverlayLock(isShown);
  if (!isShown) return null;
  return (
    <WindowLayer open onBack={onCancel}>
      <Cropper key={uri} {...props} />
    </WindowLayer>
  );
}

/**
 * Carries the photo's address as its key, so it is mounted anew when the prepared photo replaces
 * null. Mode, corners and zoom then start afresh, from the corners that came with that photo.
 */
function Cropper({
  uri,
  width,
  height,
  initialQuad = null,
  isReEdit = false,
  allowShelfMode = true,
  stepLabel,
  onCancel,
  onConfirm,
}: CoverCropperProps) {
  const s = useStyles();
  const { accent } = useColors();
  const { coverCrop: t, common } = useStrings();
  const insets = useSafeAreaInsets();

  const photo = { width, height };
  const startQuad = initialQuad ?? defaultQuad();
  const [mode, setMode] = useState<Mode>('free');
  const [canvas, setCanvas] = useState<LayoutRectangle | null>(null);
  const hasRoom = !!canvas && canvas.width > 0 && canvas.height > 0;
  // Guards the divisions below: a photo that is still loading has a size of 0, and the canvas is
  // unknown until its first layout.
  const ready = !!uri && hasRoom && width > 0 && height > 0;

  // Fits the whole photo inside the canvas less the margin. For a 1200 × 900 photo on an 820 × 940
  // canvas, the smaller of 776 / 1200 and 896 / 900 wins, about 0.647, so it is shown at 776 ×
  // 582. Math.max keeps the scale above zero on a canvas narrower than the margin.
  const scale = ready
    ? Math.min(
        Math.max(1, canvas.width - MARGIN) / width,
        Math.max(1, canvas.height - MARGIN) / height,
      )
    : 0;
  const shown = { width: width * scale, height: height * scale };
  const frame = ready ? frameIn(canvas) : null;

  const free = useCorners(startQuad, shown);
  const shelf = useFramed(photo, frame);
  const isFree = mode === 'free';
  const way = isFree ? free : shelf;
  /** Tells the chosen way to cut where the fingers are, as seen from the middle of the canvas. */
  const tell =
    (hear: typeof way.move) =>
    ({ nativeEvent: { touches } }: GestureResponderEvent) => {
      // The canvas takes touches before there is a photo too; they are dropped here.
      if (!ready) return;
      const { x, y, width, height } = canvas;
      // On a canvas that starts at 0 and is 820 wide, a finger at pageX 300 becomes -110 and one
      // at 550 becomes 140. Page coordinates are used, so the canvas's own position must be
      // subtracted.
      hear(touches.map((at) => ({ x: at.pageX - x - width / 2, y: at.pageY - y - height / 2 })));
    };

  // Resets both ways, whichever is in use. The corners return to the default, not to those of the
  // last cut, so in a re-edit a reset can itself count as a change.
  const reset = () => {
    shelf.put(FRAME_START);
    free.put(defaultQuad());
  };
  const switchMode = (next: Mode) => {
    if (next === mode) return;
    const view = shelf.seen();
    const isMoved = view.zoom !== 1 || view.x !== 0 || view.y !== 0;
    // Takes what was seen under the frame over as corners, so the framing is not lost. If the
    // photo was not moved or zoomed, the earlier corners stay. Nothing is carried over in the
    // other direction.
    if (next === 'free' && frame && isMoved) free.put(seenRect(view, photo, FRAME).quad);
    setMode(next);
  };
  // Passes the constant FRAME and the photo's size rather than the frame as measured on the
  // canvas, so turning the device does not alter the crop.
  const confirm = () => {
    if (!frame) return;
    onConfirm(isFree ? quadToCropRect(free.quad, photo) : frameCrop(shelf.seen(), photo, FRAME));
  };

  // The 'shelf' way always counts as a change, even if its photo was not moved.
  const isChanged = !isFree || !sameQuad(free.quad, startQuad, UNMOVED);
  // While a re-edit has nothing new to confirm, the button at the bottom leads back instead.
  const isUsable = !isReEdit || (!!uri && isChanged);
  // The canvas handles the touches itself: what is drawn on it lets them through, and the canvas
  // refuses to give up a drag that has begun. If the system ends the drag all the same, it
  // finishes as if the finger had been lifted.
  return (
    <View style={[s.layer, { paddingTop: insets.top }]}>
      <View style={s.bar}>
        <Pressable accessibilityRole="button" hitSlop={10} onPress={onCancel} style={s.side}>
          <Text style={s.sideText}>{common.cancel}</Text>
        </Pressable>
        <Text accessibilityRole="header" numberOfLines={2} style={s.title}>
          {isFree ? t.titleFree : t.title}
          {!!stepLabel && ` (${stepLabel})`}
        </Text>
        <View style={[s.side, s.right]}>
          {!!uri && (
            <Pressable accessibilityRole="button" hitSlop={10} onPress={reset}>
              <Text style={s.sideText}>{t.reset}</Text>
            </Pressable>
          )}
        </View>
      </View>
      <View
        style={[s.canvas, clipped, ownTouches]}
        onLayout={({ nativeEvent }) => setCanvas(nativeEvent.layout)}
        onStartShouldSetResponder={() => true}
        onMoveShouldSetResponder={() => true}
        onResponderTerminationRequest={() => false}
        onResponderGrant={tell(way.begin)}
        onResponderMove={tell(way.move)}
        onResponderRelease={way.end}
        onResponderTerminate={way.end}
      >
        {!uri && <ActivityIndicator size="large" color={accent} />}
        {ready && frame && (
          <View style={s.untouched}>
            {isFree ? (
              <FreeCrop uri={uri} shown={shown} quad={free.quad} active={free.active} />
            ) : (
              <ShelfCrop uri={uri} photo={photo} frame={frame} view={shelf.drawn} />
            )}
            {isFree && free.active !== null && (
              <Loupe uri={uri} shown={shown} corner={free.quad[free.active]!} />
            )}
          </View>
        )}
      </View>
      <View
        style={[s.below, { paddingBottom: FloatingCapsuleInset + Math.max(16, insets.bottom) }]}
      >
        {!!uri && allowShelfMode && (
          <View style={s.modes}>
            {(['free', 'shelf'] as const).map((one) => (
              <Pressable
                key={one}
                accessibilityRole="button"
                {...asChosen(one === mode)}
                onPress={() => switchMode(one)}
                style={[s.mode, one === mode && s.chosenMode]}
              >
                <Text style={[s.modeText, one === mode && s.chosenText]}>
                  {one === 'free' ? t.modeFree : t.modeShelf}
                </Text>
              </Pressable>
            ))}
          </View>
        )}
        <Text style={s.hint}>{isFree ? t.hintFree : t.hint}</Text>
      </View>
      <FloatingCapsule keyboardAware={false}>
        {isUsable ? (
          <CapsuleButton
            label={t.use}
            icon="check"
            tone="accent"
            disabled={!uri}
            onPress={confirm}
          />
        ) : (
          <CapsuleButton label={common.back} icon="back" tone="light" onPress={onCancel} />
        )}
      </FloatingCapsule>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  layer: { ...StyleSheet.absoluteFill, backgroundColor: PHOTO_BG },
  bar: {
    ...Column,
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 18,
    paddingVertical: 8,
  },
  side: { minWidth: 56 },
  right: { alignItems: 'flex-end' },
  sideText: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: whiteA(0.86) },
  title: {
    flex: 1,
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: whiteA(0.96),
  },
  canvas: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  untouched: {
    width: '100%',
    height: '100%',
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  below: { alignItems: 'center', gap: 12, paddingTop: 12, paddingHorizontal: 24 },
  modes: {
    flexDirection: 'row',
    padding: 3,
    borderRadius: Radius.pill,
    backgroundColor: whiteA(0.12),
  },
  mode: {
    height: 36,
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: Radius.pill,
  },
  chosenMode: { backgroundColor: c.accent },
  modeText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 19, color: whiteA(0.86) },
  chosenText: { fontFamily: Font.semibold, color: c.onAccent },
  hint: {
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: whiteA(0.62),
  },
}));
