/*
 * Draws a running task or a waiting question, either as a segment beside the main pill or as a
 * wide pill of its own. The title leads: it is typed once the pill expands, and it must be deleted
 * before `drawn` falls back to `state` and the width may shrink. `drawn` starts the springs on the
 * shared `size` and `form`, from which the box, the label and the spinner take their styles on the
 * UI thread. The pill unmounts only when the spring to the hidden size has run to its end.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, View } from 'react-native';
import Animated, {
  interpolate,
  interpolateColor,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { type CapsuleTask, type SegIconName } from '@/capsule';
import { LIGHT } from '@/constants/palette';
import { useLatest } from '@/lib/use-latest';

import { IconRefresh } from '../icons';
import { Text } from '../text';
import { Font, themedStyles, useColors } from '../theme';
import { CoverStack } from './cover-stack';
import { GlyphSwap } from './glyph-swap';
import { CapsuleGlyph, SegIcon } from './glyphs';
import { useGlyphLatch, useSpinSettle, useSwapAlone } from './hooks';
import {
  FADE_IN_MS,
  LIFT,
  liftEasing,
  PILL_RADIUS,
  SEG_GAP,
  SEG_SLOP,
  SEG_W,
  SPLIT_SPRING,
  SWAP_DELAY_MS,
} from './motion';
import { useCapsuleStyles } from './styles';
import { TrailingAccessory } from './trailing-accessory';
import { TypedLabel } from './typed-label';

type TaskPillState = 'hidden' | 'collapsed' | 'expanded';

/**
 * These are upper limits, not fixed widths. A short title leaves an expanded pill narrower than
 * 340.
 */
const SIZES = { hidden: 0, collapsed: SEG_W, expanded: 340 };

/**
 * `size` is how wide the pill may be. `form` is its look, from 0 for a segment beside the main pill
 * to 1 for a pill of its own.
 */
export interface TaskPillShape {
  size: SharedValue<number>;
  form: SharedValue<number>;
}

/**
 * Only the first `state` counts here, so that a pill starts at rest in its shape. Later changes
 * don't move these values; the effect in `TaskPill` does.
 */
export function useTaskPillShape(state: TaskPillState): TaskPillShape {
  const size = useSharedValue(SIZES[state]);
  const form = useSharedValue(state === 'expanded' ? 1 : 0);
  return { size, form };
}

interface TaskPillProps {
  state: TaskPillState;
  task: CapsuleTask | null;
  shape: TaskPillShape;
  /**
   * While true, the title is emptied even if `state` is still expanded, which starts the way back.
   */
  leaving: boolean;
  /** The icon that a sheet's capsule had in the place of this segment. */
  from: SegIconName | null;
  onPress: () => void;
  /** Called with true while the pill has no title, and with false while it has one. */
  onEmptyChange: (empty: boolean) => void;
}

/**
 * Names what the glyph looks like, so a new title alone doesn't count as a new look. A question
 * with covers a and b gives `covers:a|b`, one without covers gives `covers:`, and a null task
 * counts as a spinner.
 */
const lookKey = (task: CapsuleTask | null) =>
  task?.kind === 'confirm' ? `covers:${task.covers?.join('|') ?? ''}` : 'spin';

/** Work that runs, or a question that waits. */
export function TaskPill({
  state,
  task,
  shape: { size, form },
  leaving,
  from,
  onPress,
  onEmptyChange,
}: TaskPillProps) {
  const s = useCapsuleStyles();
  const own = useStyles();
  const c = useColors();

  // An empty title makes `TypedLabel` delete its text. Its `onSettled('')` then sets `empty`, and
  // only that lets the pill shrink.
  const title = state === 'expanded' && !leaving ? (task?.title ?? '') : '';
  const [said, setSaid] = useState('');
  const [empty, setEmpty] = useState(true);
  // Set while rendering, so the pill starts to widen at once. `onSettled` alone would report the
  // title only after its last letter.
  if (title && empty) setEmpty(false);
  // The callback is read through a ref, so a new function from the parent doesn't cause another
  // call. The effect also runs on mount and reports the first value.
  const latest = useLatest(onEmptyChange);
  useEffect(() => latest.current(empty), [empty, latest]);

  // The title is deleted before the pill shrinks.
  const drawn = empty ? state : 'expanded';
  // Stays true while the pill closes. Without it the pill would vanish before its spring has run.
  const [mounted, setMounted] = useState(drawn !== 'hidden');
  if (drawn !== 'hidden' && !mounted) setMounted(true);
  const width = useRef(0);
  useEffect(() => {
    const target = SIZES[drawn];
    // `size` can be far above the width on screen. For a pill that is 200 wide, a shrink from 340
    // first jumps to 202; otherwise nothing would seem to happen until the limit reached the box.
    // `Math.max` keeps the start from falling below the target, as it would before the first
    // layout, when `width` is 0.
    if (target < size.get()) size.set(Math.max(target, Math.min(size.get(), width.current + 2)));
    size.set(
      withSpring(target, SPLIT_SPRING, (finished) => {
        // A spring that a newer one replaces ends with `finished` false, so a pill that opens
        // again in the meantime stays mounted. The callback runs on the UI thread, so the state
        // change has to be scheduled.
        if (finished && drawn === 'hidden') scheduleOnRN(setMounted, false);
      }),
    );
    form.set(withSpring(drawn === 'expanded' ? 1 : 0, SPLIT_SPRING));
  }, [drawn, size, form]);

  const latch = useGlyphLatch(task, lookKey(task));
  useSwapAlone(lookKey(task), title, latch.onSwap);
  const shown = latch.shown;
  // Taken from the latch and not from `task`, so that colour, glyph and label style change
  // together with the glyph that is shown.
  const asks = shown?.kind === 'confirm';

  const hue = useSharedValue(asks ? 1 : 0);
  useEffect(() => hue.set(withTiming(asks ? 1 : 0, LIFT)), [asks, hue]);
  const boxStyle = useAnimatedStyle(() => {
    // `open` is the share of a segment's width that is reached, held at 1 when the spring
    // overshoots or the pill grows further. At 0.5 the box is still invisible; at 0.8 its opacity
    // is 0.5.
    const open = Math.min(1, size.get() / SEG_W);
    const left = form.get() * PILL_RADIUS;
    // Padding goes from 12 in a segment to 18 in a pill. Multiplied by `open`, it falls to 0 with
    // the width; fixed padding would hold a hidden box open.
    const padding = (12 + 6 * form.get()) * open;
    return {
      maxWidth: size.get(),
      minWidth: Math.min(size.get(), SEG_W),
      marginLeft: SEG_GAP * open * (1 - form.get()),
      opacity: interpolate(open, [0, 0.6, 1], [0, 0, 1], 'clamp'),
      paddingLeft: padding,
      paddingRight: padding,
      backgroundColor: interpolateColor(
        hue.get(),
        [0, 1],
        [interpolateColor(form.get(), [0, 1], [c.accent, c.chrome]), LIGHT.accent3],
      ),
      borderTopLeftRadius: left,
      borderBottomLeftRadius: left,
    };
  });
  // A segment shows its glyph alone, so the label fades in with the pill's form.
  const labelStyle = useAnimatedStyle(() => ({ opacity: form.get() }));
  if (!mounted) return null;
  return (
    <Animated.View
      style={[
        own.box,
        drawn === 'expanded' ? own.raised : s.besidePill,
        drawn === 'expanded' && !asks && s.pillDark,
        boxStyle,
      ]}
      onLayout={({ nativeEvent }) => void (width.current = nativeEvent.layout.width)}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={task?.title}
        aria-busy={!asks}
        hitSlop={SEG_SLOP}
        onPress={onPress}
        style={own.content}
      >
        <TakenOver from={from}>
          <GlyphSwap glyphKey={latch.shownKey}>
            {!asks ? (
              <Spinner form={form} />
            ) : shown.covers?.length ? (
              <CoverStack covers={shown.covers} spread={form} />
            ) : (
              <CapsuleGlyph name="camera" color={LIGHT.tintInk} />
            )}
          </GlyphSwap>
        </TakenOver>
        <Animated.View style={[{ flexShrink: 1 }, labelStyle]}>
          <TypedLabel
            target={title}
            delay={title && said ? SWAP_DELAY_MS : 0}
            startFrom=""
            numberOfLines={1}
            style={[s.label, asks ? { color: LIGHT.tintInk, maxWidth: 170 } : { maxWidth: 260 }]}
            onSwap={latch.onSwap}
            onSettled={(text) => {
              // `said` is the last text written in full. The action button waits until it equals
              // the title, so it goes while a new title is being typed.
              setSaid(text);
              // Going from one title straight to another never settles on an empty text, so the
              // pill stays expanded between them.
              setEmpty(text === '');
            }}
          />
        </Animated.View>
      </Pressable>
      <TrailingAccessory visible={asks && !!task?.actionLabel && title !== '' && said === title}>
        <Pressable
          accessibilityRole="button"
          hitSlop={8}
          onPress={() => (task?.onAction ?? onPress)()}
          style={own.action}
        >
          <Text style={own.actionLabel} numberOfLines={1}>
            {shown?.actionLabel}
          </Text>
        </Pressable>
      </TrailingAccessory>
    </Animated.View>
  );
}

/** The turning mark. It fades from its colour in the segment to its colour in the pill. */
function Spinner({ form }: { form: SharedValue<number> }) {
  const c = useColors();
  const turning = useSpinSettle(true);
  // The two marks lie on top of each other, and their opacities add up to 1. The second is
  // positioned absolutely, so it takes no room.
  const inSegment = useAnimatedStyle(() => ({ opacity: 1 - form.get() }));
  const inPill = useAnimatedStyle(() => ({ opacity: form.get(), position: 'absolute' }));
  return (
    <Animated.View style={turning}>
      <Animated.View style={inSegment}>
        <IconRefresh size={22} strokeWidth={2.2} color={c.onAccent} />
      </Animated.View>
      <Animated.View style={inPill}>
        <IconRefresh size={22} strokeWidth={2.2} color={c.chromeAccent} />
      </Animated.View>
    </Animated.View>
  );
}

/** Lets the icon that the last capsule had in this place fade into the new one. */
function TakenOver({ from, children }: { from: SegIconName | null; children: React.ReactNode }) {
  // Keeps the icon of the first render; a later change of `from` has no effect.
  const [old] = useState(from);
  // Without an old icon this starts at 1, and the new glyph is there at once instead of fading in.
  const shown = useSharedValue(old ? 0 : 1);
  useEffect(() => shown.set(withTiming(1, { duration: FADE_IN_MS, easing: liftEasing })), [shown]);
  const newStyle = useAnimatedStyle(() => ({ opacity: shown.get() }));
  const oldStyle = useAnimatedStyle(() => ({ opacity: 1 - shown.get(), position: 'absolute' }));
  return (
    <View>
      {old && (
        <Animated.View style={oldStyle}>
          <SegIcon seg={old} color={LIGHT.ink} />
        </Animated.View>
      )}
      <Animated.View style={newStyle}>{children}</Animated.View>
    </View>
  );
}

/**
 * The box clips its content, which doesn't shrink as fast as `maxWidth` does. The minimum height
 * keeps it at 54 even when the label is empty.
 */
const useStyles = themedStyles((c, shadows) => ({
  box: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: 54,
    borderTopRightRadius: PILL_RADIUS,
    borderBottomRightRadius: PILL_RADIUS,
    overflow: 'hidden',
  },
  raised: shadows.capsule,
  content: { flexDirection: 'row', alignItems: 'center', gap: 9, flexShrink: 1, minHeight: 54 },
  action: {
    height: 32,
    marginLeft: 12,
    paddingHorizontal: 12,
    borderRadius: 16,
    backgroundColor: c.accent,
    justifyContent: 'center',
  },
  actionLabel: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 18, color: c.onAccent },
}));
