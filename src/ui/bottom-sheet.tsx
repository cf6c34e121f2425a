import { use, useEffect, useState, useSyncExternalStore } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { type EdgeInsets, useSafeAreaInsets } from 'react-native-safe-area-context';

import { capsuleWillReturn } from '@/capsule';
import { whiteA } from '@/constants/palette';
import { currentScopeEpoch } from '@/lib/scope';
import { useHandler } from '@/lib/use-handler';
import { useLatest } from '@/lib/use-latest';
import { isOnField, keyboardHeight } from '@/platform/keyboard';

import { FloatingCapsuleInset, LIFT } from './capsule';
import { useFrozen } from './capsule/hooks';
import { dismissKeyboard } from './dismiss-keyboard';
import { onOverlayCount, overlayCount, useOverlayLock } from './overlay';
import { SheetClosed } from './sheet/closed';
import { SheetGrow } from './sheet/grow';
import { InlineLayer } from './sheet/inline-layer';
import { useSheetMotion } from './sheet/motion';
import { SheetOpen } from './sheet/open';
import { ScrollBody } from './sheet/scroll-body';
import { SheetCapsule, useSheetNotice } from './sheet/sheet-capsule';
import { type BottomSheetProps } from './sheet/types';
import { TapAway } from './tap-away';
import { Text } from './text';
import { Column, Font, Radius, themedStyles, useColors } from './theme';
import { TouchThrough } from './touch-through';
import { useKeyboardHeight } from './use-keyboard-height';
import { useMounted } from './use-mounted';
import { useStrings } from './use-strings';
import { WindowLayer } from './window-layer';

export { useSheetSettled } from './sheet/grow';
export type * from './sheet/types';

const SIDE = 24;
const TOP_GAP = 12;
const HANDLE_ZONE = 36;
/**
 * An animation doesn't always report its end. After this time, a closing sheet is removed anyway.
 */
const LONGEST_CLOSING_MS = 900;
const AFTER_CLOSING_MS = 80;

const roomBelow = (bottom: number, hasCapsule: boolean) =>
  Math.max(bottom, 16) + 14 + (hasCapsule ? FloatingCapsuleInset : 0);

/** How tall the content of a sheet may be if the sheet itself doesn't scroll. */
export const sheetBodyMax = (
  windowHeight: number,
  { top, bottom }: Pick<EdgeInsets, 'top' | 'bottom'>,
  hasCapsule: boolean,
) => windowHeight - top - TOP_GAP - HANDLE_ZONE - roomBelow(bottom, hasCapsule);

/** A sheet that rises from the bottom edge. Its main action stands in a capsule of its own. */
export function BottomSheet(props: BottomSheetProps) {
  const { mounted, leave } = useMounted(props.visible, props.takesFocus);
  const closed = useLatest([props.onClosed, use(SheetClosed)]);
  const tellClosed = () =>
    setTimeout(() => closed.current.forEach((tell) => tell?.()), AFTER_CLOSING_MS);
  useLeftWhileClosing(mounted, props.visible, tellClosed);
  if (!mounted) return null;
  return (
    <OpenSheet
      sheet={props}
      onGone={() => {
        leave();
        tellClosed();
      }}
    />
  );
}

/**
 * What the user has chosen in a sheet often happens only once the sheet is gone. If the page goes
 * first, while the sheet is still closing, this calls `tell` all the same, unless the scope has
 * changed.
 */
function useLeftWhileClosing(mounted: boolean, visible: boolean, tell: () => void) {
  const left = useHandler((epoch: number) => {
    if (mounted && !visible && epoch === currentScopeEpoch()) tell();
  });
  useEffect(() => {
    if (visible) return;
    const epoch = currentScopeEpoch();
    return () => left(epoch);
  }, [visible, left]);
}

function OpenSheet({ sheet: props, onGone }: { sheet: BottomSheetProps; onGone: () => void }) {
  const { visible, onClose, dark = false, inline = false, scroll = false, fill = false } = props;
  const { suspended = false, suspendBack = suspended } = props;
  const s = useStyles();
  const c = useColors();
  const { common } = useStrings();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const color = dark ? c.immersive : c.sheet;
  const open = useLatest(visible);

  useOverlayLock(!inline || (!!props.overlayLock && !suspended));
  const covered = useCovered(suspended);

  // While the sheet closes, it keeps showing its last content: the caller may already have cleared
  // that.
  const last = useFrozen(props, !visible);
  const wasCovered = useFrozen(covered, !visible);
  const { children, header } = wasCovered ? props : last;
  const action = props.action ?? last.action;
  const secondary = props.secondary ?? last.secondary;
  const wayOut = secondary?.kind === 'dismiss' ? secondary : null;
  const cancel = props.closeX ? { label: common.cancel, onPress: onClose } : null;
  const dismiss = props.dismiss ?? cancel ?? last.dismiss;
  const main = action ?? (wayOut && { ...wayOut, icon: 'close' as const });
  const segment = action ? (dismiss ?? wayOut) : null;
  const notice = useSheetNotice(!!main && !suspended);

  const closing = useClosing(visible, !!main, onGone);
  const { scrimStyle, sheetStyle, handle, swipe } = useSheetMotion({
    visible,
    covered,
    onClose,
    onSwipeBack: props.onSwipeBack,
    onSlidOut: closing.slidOut,
  });
  const liftedStyle = useKeyboardLift(!!props.avoidKeyboard);
  const [height, setHeight] = useState(0);

  const link = secondary && !wayOut && (
    <Pressable
      accessibilityRole="button"
      hitSlop={8}
      onPress={secondary.onPress}
      style={s.secondary}
    >
      <Text style={[s.secondaryText, dark && s.onDark, secondary.tone === 'danger' && s.danger]}>
        {secondary.label}
      </Text>
    </Pressable>
  );
  const drawSheet = (onHeight: (height: number) => void) => (
    <Animated.View
      {...swipe}
      onStartShouldSetResponder={(touch) => keyboardHeight() > 0 && !isOnField(touch)}
      onResponderRelease={dismissKeyboard}
      onLayout={({ nativeEvent: { layout } }) => {
        if (!scroll) return;
        setHeight(layout.height);
        onHeight(layout.height);
      }}
      style={[
        s.sheet,
        dark && s.darkSheet,
        { backgroundColor: color, paddingBottom: roomBelow(insets.bottom, !!main) },
        sheetStyle,
      ]}
    >
      <View {...handle} style={s.handleZone}>
        <View style={s.handle} />
      </View>
      {scroll && header}
      {scroll ? (
        <ScrollBody
          color={color}
          inset={SIDE}
          fill={fill}
          onScrollY={props.onScrollY}
          handle={props.scrollHandle}
        >
          {children}
        </ScrollBody>
      ) : (
        children
      )}
      {link}
      <View style={[s.below, { backgroundColor: color }]} />
    </Animated.View>
  );

  const content = (
    <View pointerEvents={visible ? 'box-none' : 'box-only'} style={s.fill}>
      <Animated.View style={[s.fill, s.scrim, scrimStyle]}>
        <TapAway onPress={onClose} />
      </Animated.View>
      <TouchThrough style={[s.frame, scroll && { paddingTop: insets.top + TOP_GAP }, liftedStyle]}>
        <SheetOpen value={open}>
          <SheetGrow
            key={String(fill)}
            from={fill ? height : 0}
            full={window.height - insets.top - TOP_GAP}
          >
            {drawSheet}
          </SheetGrow>
        </SheetOpen>
      </TouchThrough>
      {props.overlay}
      {main && !suspended && !(visible && covered) && !closing.capsuleGone && (
        <SheetCapsule
          visible={visible}
          tone={dark ? 'light' : 'dark'}
          action={main}
          segment={segment}
          notice={notice}
          ring={color}
          ends={closing.capsuleEnds}
          onEnded={closing.capsuleEnded}
        />
      )}
    </View>
  );
  return inline ? (
    <InlineLayer onBack={onClose} listens={visible && !suspendBack}>
      {content}
    </InlineLayer>
  ) : (
    <WindowLayer onBack={onClose} open={visible}>
      {content}
    </WindowLayer>
  );
}

/**
 * Whether another sheet or layer has opened above this one. `own` is how many were open once this
 * one had opened. When a layer below closes, `own` goes down, too.
 */
function useCovered(suspended: boolean): boolean {
  const [place] = useState(() => {
    let own = Infinity;
    return {
      take: () => void (own = overlayCount()),
      isCovered() {
        own = Math.min(own, overlayCount());
        return overlayCount() > own;
      },
    };
  });
  // The count is complete only now: if this sheet is an overlay itself, `useOverlayLock` has just
  // added it.
  useEffect(() => {
    if (!suspended) place.take();
  }, [suspended, place]);
  const isCovered = suspended ? hasOverlays : place.isCovered;
  return useSyncExternalStore(onOverlayCount, isCovered, isCovered);
}

const hasOverlays = () => overlayCount() > 0;

/**
 * Ends the closing when the sheet has slid out. If no capsule of the page comes back, the sheet's
 * own has to fade first, too.
 */
function useClosing(visible: boolean, hasCapsule: boolean, onGone: () => void) {
  const [slidOut, setSlidOut] = useState(false);
  const [capsule, setCapsule] = useState<'stays' | 'ends' | 'gone'>('stays');
  const [wasVisible, setWasVisible] = useState(visible);
  if (visible !== wasVisible) {
    setWasVisible(visible);
    setCapsule(!visible && hasCapsule && !capsuleWillReturn() ? 'ends' : 'stays');
  }
  if (visible && slidOut) setSlidOut(false);

  const latest = useLatest(onGone);
  const gone = !visible && slidOut && capsule !== 'ends';
  useEffect(() => {
    if (visible) return;
    dismissKeyboard();
    const timer = setTimeout(() => latest.current(), LONGEST_CLOSING_MS);
    return () => clearTimeout(timer);
  }, [visible, latest]);
  useEffect(() => {
    if (gone) latest.current();
  }, [gone, latest]);

  return {
    slidOut: () => setSlidOut(true),
    capsuleEnds: capsule === 'ends',
    capsuleGone: capsule === 'gone',
    capsuleEnded: () => setCapsule('gone'),
  };
}

/** Lifts the sheet above the keyboard, at the same pace as its capsule rises. */
function useKeyboardLift(enabled: boolean) {
  const keyboard = useKeyboardHeight(enabled);
  const lift = useSharedValue(0);
  useEffect(() => lift.set(withTiming(keyboard, LIFT)), [keyboard, lift]);
  return useAnimatedStyle(() => ({ paddingBottom: lift.get() }));
}

const useStyles = themedStyles((c) => ({
  fill: StyleSheet.absoluteFill,
  scrim: { backgroundColor: c.scrim },
  frame: { ...StyleSheet.absoluteFill, justifyContent: 'flex-end' },
  sheet: {
    ...Column,
    flexShrink: 1,
    paddingHorizontal: SIDE,
    borderTopLeftRadius: Radius.sheet,
    borderTopRightRadius: Radius.sheet,
    transformOrigin: 'bottom',
    // Chromium darkens the corners of a scaled sheet that has no layer of its own.
    backfaceVisibility: 'hidden',
  },
  // The page behind may be just as dark. Without this border, nobody would see the sheet's edge.
  darkSheet: { borderTopWidth: 1, borderColor: whiteA(0.14) },
  handleZone: {
    height: HANDLE_ZONE,
    marginHorizontal: -SIDE,
    paddingTop: 14,
    alignItems: 'center',
  },
  handle: { width: 38, height: 4, borderRadius: 2, backgroundColor: c.hairline },
  below: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: -400,
    height: 400,
    pointerEvents: 'none',
  },
  secondary: { alignSelf: 'center', marginTop: 16 },
  secondaryText: { fontFamily: Font.medium, fontSize: 13, color: c.ink3 },
  onDark: { color: whiteA(0.72) },
  danger: { color: c.danger },
}));
