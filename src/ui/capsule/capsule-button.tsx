/*
 * Draws the pill button and passes its look from one capsule to the next through the store in
 * `@/capsule`. On mount it reads what the last capsule left there, and `TypedLabel` starts from
 * that label. Once the typed label settles, `settle` writes this pill's own look back for the next
 * one. The glyph goes through a latch, whose `onSwap` is handed both to the typed label and to
 * `useSwapAlone`.
 */
import { createContext, type ReactElement, use, useEffect, useState } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';

import {
  type CapsuleGlyphName,
  getCapsuleBadge,
  getCapsuleGlyph,
  getCapsuleLabel,
  setCapsuleBadge,
  setCapsuleGlyph,
  setCapsuleLabel,
  setCapsuleSeg,
} from '@/capsule';
import { LIGHT, type Palette } from '@/constants/palette';

import { Text } from '../text';
import { useColors } from '../theme';
import { useColumn } from '../use-column';
import { CapsuleBadge } from './badges';
import { labelSize, lineRoom } from './fit-one-line';
import { GlyphSwap } from './glyph-swap';
import { CapsuleGlyph } from './glyphs';
import { useGlyphLatch, useSettleDelay, useSpinSettle, useSwapAlone } from './hooks';
import { useCapsuleStyles } from './styles';
import { isForFormer } from './taps';
import { TrailingAccessory } from './trailing-accessory';
import { TypedLabel } from './typed-label';

export type CapsuleTone = 'dark' | 'light' | 'accent';

/** The corners that a `CapsuleSplit` gives to the pill inside it. */
export const SplitSkin = createContext<AnimatedStyle<ViewStyle> | null>(null);

type Glyph = CapsuleGlyphName | ReactElement | null;

/**
 * Only a glyph with a name can be left to the next capsule. An element gives null.
 */
const nameOf = (glyph: Glyph) => (typeof glyph === 'string' ? glyph : null);

/**
 * The light tone takes its ink from the fixed `LIGHT` palette, whatever the theme. The other two
 * follow the theme's colours.
 */
const inksOn = (tone: CapsuleTone, c: Palette) =>
  ({
    dark: { label: c.onChrome, glyph: c.chromeAccent },
    light: { label: LIGHT.ink, glyph: LIGHT.ink },
    accent: { label: c.onAccent, glyph: c.onAccent },
  })[tone];

interface CapsuleButtonProps {
  label: string;
  /** What screen readers say instead of the label. */
  name?: string;
  onPress: () => void;
  icon?: Glyph;
  tone?: CapsuleTone;
  disabled?: boolean;
  /**
   * Shows the `refresh` glyph in place of `icon`, and makes taps do nothing.
   */
  busy?: boolean;
  /** False: the label is there at once, instead of being typed. */
  typed?: boolean;
  /** Starts with the look of the capsule before it, and leaves its own to the next. */
  handoff?: boolean;
  /**
   * Called with the text once the typed label has settled. With `typed` false, it isn't called.
   */
  onSettled?: (label: string) => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/**
 * The look of the last capsule, from which this one starts. Its glyph and badge are only taken over
 * if the label changes.
 */
function takeLook(label: string, handoff: boolean) {
  // Without a handoff, or with no former label, this is empty and nothing counts as a change.
  // After "Save", a pill labelled "Done" takes over glyph and badge; another "Save" gets null and
  // 0.
  const startLabel = (handoff && getCapsuleLabel()) || '';
  const changes = startLabel !== '' && startLabel !== label;
  return {
    label: startLabel,
    changes,
    glyph: changes ? getCapsuleGlyph() : null,
    badge: changes ? getCapsuleBadge() : 0,
  };
}

/** The pill: a glyph, and a label that says what a tap does. */
export function CapsuleButton({
  label,
  name = label,
  onPress,
  icon = null,
  tone = 'dark',
  disabled = false,
  busy = false,
  typed = true,
  handoff = true,
  onSettled,
  style,
  testID,
}: CapsuleButtonProps) {
  const s = useCapsuleStyles();
  const inks = inksOn(tone, useColors());
  const splitSkin = use(SplitSkin);
  const room = lineRoom(useColumn().width, !!splitSkin);
  // Read once, on mount. `settle` later overwrites the store, and reading it again would make this
  // pill start from its own look.
  const [start] = useState(() => takeLook(label, handoff));
  const { delay, settled } = useSettleDelay(start.changes);

  const glyph: Glyph = busy ? 'refresh' : icon;
  // Busy has a key of its own, so it differs even from an icon named `refresh`. Every element
  // shares the key `node`: replacing one element by another doesn't change the key.
  const glyphKey = busy ? 'busy' : (nameOf(icon) ?? (icon ? 'node' : 'none'));
  const latch = useGlyphLatch<Glyph>(
    glyph,
    glyphKey,
    start.glyph ? { value: start.glyph, key: start.glyph } : undefined,
  );
  // Both must hold: the busy glyph is the one on show, and the button is still busy. So the former
  // glyph doesn't spin before the swap, nor the busy one after the work has ended.
  const spin = useSpinSettle(latch.shownKey === 'busy' && glyphKey === 'busy');
  // Without typing there is no `TypedLabel` to call `onSwap`, so the label is left out here and a
  // change of it makes no difference.
  useSwapAlone(glyphKey, typed ? label : '', latch.onSwap);

  const [badgeGone, setBadgeGone] = useState(false);
  // A badge taken over from the last capsule is hidden after the delay. Its count stays in
  // `start`, so the accessory stays mounted and is only told to become invisible.
  useEffect(() => {
    if (start.badge === 0) return;
    const timer = setTimeout(() => setBadgeGone(true), delay);
    return () => clearTimeout(timer);
  }, [start, delay]);

  const settle = (text: string) => {
    settled();
    onSettled?.(text);
    // The caller has been told by now. Without a handoff, the store keeps the look of whichever
    // capsule wrote it last.
    if (!handoff) return;
    setCapsuleLabel(text);
    setCapsuleGlyph(nameOf(glyph));
    setCapsuleBadge(0);
    // A pill inside a split leaves the stored segment alone; one that stands by itself clears it.
    if (!splitSkin) setCapsuleSeg(null);
  };

  // A busy pill isn't disabled for the `Pressable`, so it still receives taps. This check drops
  // them and keeps the pressed look away.
  const idle = !busy && !disabled;
  const skins = { dark: s.pillDark, light: s.pillLight, accent: s.pillAccent };
  const labelStyle = [s.label, { color: inks.label }];
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={name}
      aria-busy={busy}
      disabled={disabled}
      testID={testID}
      // In tests, a press comes without a touch event.
      onPress={(tap) => !isForFormer(label, tap?.timeStamp) && idle && onPress()}
      style={({ pressed }) => [
        s.pillBox,
        disabled && s.disabled,
        pressed && idle && s.pressed,
        style,
      ]}
    >
      <Animated.View style={[s.pillSkin, skins[tone], splitSkin, { pointerEvents: 'none' }]} />
      <GlyphSwap glyphKey={latch.shownKey} spin={spin}>
        {typeof latch.shown === 'string' ? (
          <CapsuleGlyph name={latch.shown} color={inks.glyph} />
        ) : (
          latch.shown
        )}
      </GlyphSwap>
      {typed ? (
        <TypedLabel
          target={label}
          delay={delay}
          startFrom={start.label}
          numberOfLines={1}
          room={room}
          style={labelStyle}
          onSwap={latch.onSwap}
          onSettled={settle}
        />
      ) : (
        <Text numberOfLines={1} style={[labelStyle, { fontSize: labelSize(label, room) }]}>
          {label}
        </Text>
      )}
      {start.badge > 0 && (
        <TrailingAccessory visible={!badgeGone}>
          <View>
            <CapsuleBadge count={start.badge} />
          </View>
        </TrailingAccessory>
      )}
    </Pressable>
  );
}
