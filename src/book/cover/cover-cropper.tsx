import { useRef, useState } from 'react';
import {
  ActivityIndicator,
  type GestureResponderEvent,
  type LayoutRectangle,
  Pressable,
  StyleSheet,
  View,
} from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { clipped } from '@/platform/clipped';
import { ownTouches } from '@/platform/own-touches';
import { CapsuleButton, FloatingCapsule, FloatingCapsuleInset } from '@/ui/capsule';
import { useOverlayLock } from '@/ui/overlay';
import { Text } from '@/ui/text';
import { Font, PHOTO_BG, Radius, themedStyles, useColors, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';
import { WindowLayer } from '@/ui/window-layer';

import {
  FRAME_START,
  frameCrop,
  frameIn,
  type FrameView,
  heldView,
  type Hold,
  holdOf,
  keepCovered,
  seenRect,
} from './crop-frame';
import {
  type CornerQuad,
  type CoverCrop,
  defaultQuad,
  dragQuad,
  type Grab,
  grabAt,
  quadToCropRect,
  sameQuad,
} from './crop-quad';
import { FreeCrop, Loupe } from './free-crop';
import { ShelfCrop } from './shelf-crop';

/** Room around the photo, so that a finger can take its corners. */
const MARGIN = 44;
const UNMOVED = 0.001;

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
  initialQuad?: CornerQuad | null;
  /** The cover has been cut before, so it can only be confirmed once something has changed. */
  isReEdit?: boolean;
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
  const isShown = visible && (!!uri || loading);
  useOverlayLock(isShown);
  if (!isShown) return null;
  return (
    <WindowLayer open onBack={onCancel}>
      <Cropper key={uri} {...props} />
    </WindowLayer>
  );
}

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
  const [quad, setQuad] = useState(startQuad);
  const [active, setActive] = useState<number | null>(null);
  const [canvas, setCanvas] = useState<LayoutRectangle | null>(null);
  const hasRoom = !!canvas && canvas.width > 0 && canvas.height > 0;
  const ready = !!uri && hasRoom && width > 0 && height > 0;

  const scale = ready
    ? Math.min(
        Math.max(1, canvas.width - MARGIN) / width,
        Math.max(1, canvas.height - MARGIN) / height,
      )
    : 0;
  const shown = { width: width * scale, height: height * scale };
  const frame = ready ? frameIn(canvas) : null;

  // A shared value moves the photo under the frame, so that React doesn't draw the layer again.
  const view = useRef(FRAME_START);
  const drawn = useSharedValue(FRAME_START);
  const show = (next: FrameView) => {
    view.current = next;
    drawn.set(next);
  };

  const touch = useRef<{ x: number; y: number; grab: Grab | null; hold: Hold | null } | null>(null);
  const begin = ({ nativeEvent }: GestureResponderEvent) => {
    touch.current = null;
    if (!ready) return;
    const { pageX: x, pageY: y } = nativeEvent;
    const onPhoto = {
      x: x - canvas.x - (canvas.width - shown.width) / 2,
      y: y - canvas.y - (canvas.height - shown.height) / 2,
    };
    const grab = mode === 'free' ? grabAt(onPhoto, quad, shown) : null;
    touch.current = { x, y, grab, hold: null };
    if (grab?.kind === 'corner') setActive(grab.index);
  };
  const move = ({ nativeEvent }: GestureResponderEvent) => {
    const from = touch.current;
    if (!from || !ready || !frame) return;
    if (mode === 'free') {
      const { grab } = from;
      if (!grab) return;
      const by = {
        x: (nativeEvent.pageX - from.x) / shown.width,
        y: (nativeEvent.pageY - from.y) / shown.height,
      };
      setQuad((now) => dragQuad(grab, by, now, shown));
      return;
    }
    const fingers = nativeEvent.touches.map(({ pageX, pageY }) => ({
      x: pageX - canvas.x - canvas.width / 2,
      y: pageY - canvas.y - canvas.height / 2,
    }));
    const hold = holdOf(fingers, view.current);
    if (!hold) return;
    // A finger that comes or goes must not make the photo jump.
    if (from.hold?.touches !== hold.touches) from.hold = hold;
    else show(keepCovered(heldView(from.hold, hold), photo, frame));
  };
  const end = () => {
    touch.current = null;
    setActive(null);
  };

  const reset = () => {
    show(FRAME_START);
    setQuad(defaultQuad());
    setActive(null);
  };
  const switchMode = (next: Mode) => {
    if (next === mode) return;
    const { zoom, x, y } = view.current;
    const isMoved = zoom !== 1 || x !== 0 || y !== 0;
    if (next === 'free' && frame && isMoved) setQuad(seenRect(view.current, photo, frame).quad);
    setActive(null);
    setMode(next);
  };
  const confirm = () => {
    if (!frame) return;
    onConfirm(
      mode === 'free' ? quadToCropRect(quad, photo) : frameCrop(view.current, photo, frame),
    );
  };

  const isFree = mode === 'free';
  const isChanged = !isFree || !sameQuad(quad, startQuad, UNMOVED);
  const isUsable = !isReEdit || (!!uri && isChanged);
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
        onResponderGrant={begin}
        onResponderMove={move}
        onResponderRelease={end}
        onResponderTerminate={end}
      >
        {!uri && <ActivityIndicator size="large" color={accent} />}
        {ready && frame && (
          <View style={s.untouched}>
            {isFree ? (
              <FreeCrop uri={uri} shown={shown} quad={quad} active={active} />
            ) : (
              <ShelfCrop uri={uri} photo={photo} frame={frame} view={drawn} />
            )}
            {isFree && active !== null && <Loupe uri={uri} shown={shown} corner={quad[active]!} />}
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
