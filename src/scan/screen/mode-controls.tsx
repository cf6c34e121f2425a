/*
 * Changes the scan mode by a tap on a button or by a sideways swipe. ModeControls draws the
 * buttons with the caption of the current mode, while useModeSwipe returns handlers that the
 * caller spreads on the views that should react. Neither of them stores the mode: they call
 * setMode or stepMode on the visit, and the new mode arrives through the props.
 */
import { type ComponentType, useState } from 'react';
import { PanResponder, type PanResponderCallbacks, Pressable, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';

import { type ScanMode } from '@/jobs/scan-drafts';
import { useHandler } from '@/lib/use-handler';
import { asChosen } from '@/platform/as-chosen';
import { type UiStrings } from '@/strings';
import { IconBookOpen, IconCheckCircle, type IconProps, IconShelf } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, LIGHT, Radius, themedStyles, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { setMode, stepMode } from '../visit/modes';
import { offeredModes } from '../visit/params';
import { type VisitAccess } from '../visit/state';
import { type Visit } from '../visit/visit';

/**
 * How far a finger must move sideways before the swipe takes the touch, so that taps with a slight
 * slip still reach the buttons.
 */
const CLAIM = 24;
/**
 * The sideways move must exceed the vertical one by this factor, which leaves scrolling alone.
 * With dx 40 a dy of 20 is claimed (40 > 32), but a dy of 30 is not (40 < 48).
 */
const STEEPEST = 1.6;
/**
 * The distance that counts on release. A swipe claimed at 25 and let go at 30 changes nothing.
 */
const FAR = 36;
/**
 * The new caption waits for as long as the old one takes to fade, so the two are not seen
 * together. The caption is keyed by mode, and that remounting is what starts both fades.
 */
const FADE_MS = 120;

/** Handlers for a view on which a swipe changes to the neighbouring mode. */
export function useModeSwipe(visit: Visit, enabled: boolean) {
  // Goes through useHandler because the responder below is created once and must still see the
  // current value of enabled.
  const claims = useHandler(
    (dx: number, dy: number) =>
      enabled && Math.abs(dx) > CLAIM && Math.abs(dx) > STEEPEST * Math.abs(dy),
  );
  // The initialiser of useState runs on the first render only, so a swipe in progress is not cut
  // off by handlers being replaced. It also means that visit is the one from that first render.
  return useState(() => {
    const swipe: PanResponderCallbacks = {
      onMoveShouldSetPanResponder: (_, { dx, dy }) => claims(dx, dy),
      onPanResponderRelease: (_, { dx }) => {
        // A swipe to the left, such as dx -50, steps forward by one; a swipe to the right steps
        // back.
        if (Math.abs(dx) >= FAR) stepMode(visit, dx < 0 ? 1 : -1);
      },
    };
    return PanResponder.create(swipe).panHandlers;
  })[0];
}

const ICONS: Record<ScanMode, ComponentType<IconProps>> = {
  checkin: IconCheckCircle,
  read: IconBookOpen,
  inventory: IconShelf,
};

function textsOf(mode: ScanMode, canLog: boolean, { lookup: t }: UiStrings) {
  if (mode === 'checkin') return { label: t.segCheckin, caption: t.captionCheckin };
  if (mode === 'inventory') return { label: t.segInventory, caption: t.captionInventory };
  // Someone who may not log readings sees the same mode under the name of identifying a book.
  return canLog
    ? { label: t.segRead, caption: t.captionRead }
    : { label: t.segIdentify, caption: t.captionIdentify };
}

interface ModeControlsProps {
  visit: Visit;
  mode: ScanMode;
  access: VisitAccess;
  /** False when the page has something else to say, or needs the room. */
  showsCaption: boolean;
  /** Whether to tell that a swipe changes the mode. */
  showsHint: boolean;
}

/** Lets the user choose what a scan does: log a reading, open the book or put it on the shelf. */
export function ModeControls(props: ModeControlsProps) {
  const { visit, mode, access, showsCaption, showsHint } = props;
  const t = useStrings();
  const s = useStyles();
  // With a single mode on offer there is nothing to choose, so the buttons and the hint are left
  // out and just the caption can remain.
  const modes = offeredModes(access);
  return (
    <View style={s.block}>
      {modes.length > 1 && (
        <View style={s.segments}>
          {modes.map((one) => {
            const Icon = ICONS[one];
            const isChosen = one === mode;
            return (
              <Pressable
                key={one}
                accessibilityRole="button"
                {...asChosen(isChosen)}
                onPress={() => setMode(visit, one)}
                style={[s.segment, isChosen && s.chosen]}
              >
                <Icon size={16} color={isChosen ? LIGHT.ink : whiteA(0.88)} />
                <Text numberOfLines={1} style={[s.label, isChosen && s.chosenLabel]}>
                  {textsOf(one, access.canLog, t).label}
                </Text>
              </Pressable>
            );
          })}
        </View>
      )}
      {showsCaption && (
        <Animated.View
          key={mode}
          entering={FadeIn.duration(FADE_MS).delay(FADE_MS)}
          exiting={FadeOut.duration(FADE_MS)}
        >
          <Text style={s.caption}>{textsOf(mode, access.canLog, t).caption}</Text>
        </Animated.View>
      )}
      {showsCaption && showsHint && modes.length > 1 && (
        <Text style={s.hint}>{t.scan.swipeHint}</Text>
      )}
    </View>
  );
}

/**
 * The least height of 40 is what paneParts counts for the modes; caption and hint are not in that
 * figure. Segments share the width equally, and a long label shrinks and is cut to one line.
 */
const useStyles = themedStyles(() => ({
  block: { gap: 8, paddingHorizontal: 22 },
  segments: { flexDirection: 'row', gap: 8 },
  segment: {
    flex: 1,
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 6,
    borderRadius: Radius.pill,
    backgroundColor: whiteA(0.1),
  },
  chosen: { backgroundColor: WHITE },
  label: {
    flexShrink: 1,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: whiteA(0.88),
  },
  chosenLabel: { fontFamily: Font.semibold, color: LIGHT.ink },
  caption: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: whiteA(0.8),
    textAlign: 'center',
  },
  hint: {
    fontFamily: Font.regular,
    fontSize: 11,
    lineHeight: 16,
    color: whiteA(0.55),
    textAlign: 'center',
  },
}));
