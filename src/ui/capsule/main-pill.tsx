/*
 * Draws the pill's button: skin, glyph, typed label and tail. A new look doesn't show at once: a
 * latch keeps the old glyph and tone until the label swaps or, if the text stays the same, until a
 * timer runs out. The colours follow the latched look, while the text, counter and badge follow
 * the current props. The label reports its settled text to the parent, which passes back `rests`,
 * and that lets the chevron and the badge appear.
 */
import { useState } from 'react';
import { type GestureResponderEvent, Pressable, View, type ViewStyle } from 'react-native';
import Animated, {
  type AnimatedStyle,
  useAnimatedStyle,
  withTiming,
} from 'react-native-reanimated';

import { blackA, chromeWash, LIGHT } from '@/constants/palette';

import { IconChevronRight } from '../icons';
import { Text } from '../text';
import { Font, useColors } from '../theme';
import { CapsuleBadge } from './badges';
import { GlyphSwap } from './glyph-swap';
import { CapsuleGlyph } from './glyphs';
import { useGlyphLatch, useSpinSettle, useSwapAlone } from './hooks';
import { LIFT, SPIN_SETTLE_MS, SWAP_DELAY_MS } from './motion';
import { type PillLook } from './scene';
import { type PillStart } from './stay';
import { useCapsuleStyles } from './styles';
import { TrailingAccessory } from './trailing-accessory';
import { TypedLabel } from './typed-label';

interface MainPillProps {
  /** What screen readers say. */
  name: string;
  look: PillLook;
  /**
   * The glyph, tone and text to begin from. With null, the first label is typed from nothing and
   * without a delay.
   */
  start: PillStart | null;
  /** What the label types towards: the look's text, or nothing while the pill comes and goes. */
  target: string;
  /** True once the label has typed `target` to its end. */
  rests: boolean;
  corners: AnimatedStyle<ViewStyle>;
  onSettled: (text: string) => void;
  onPress: (tap: GestureResponderEvent) => void;
}

/**
 * The tone is part of the key, so a change from `refresh dark` to `refresh accent` is latched just
 * like a change of glyph.
 */
const keyOf = ({ glyph, tone }: PillStart) => `${glyph} ${tone}`;

export function MainPill({
  name,
  look,
  start,
  target,
  rests,
  corners,
  onSettled,
  onPress,
}: MainPillProps) {
  const s = useCapsuleStyles();
  const c = useColors();
  const { dim } = look;
  const spins = look.spins || !!start?.spins;
  const latch = useGlyphLatch<PillStart>(
    look,
    keyOf(look),
    start ? { value: start, key: keyOf(start) } : undefined,
  );
  // On mount, a target equal to `start.text` counts as an unchanged label, so the timer is what
  // brings in the new look.
  useSwapAlone(keyOf(look), target, latch.onSwap, start?.text);
  const { glyph, tone } = latch.shown;
  const spin = useSpinSettle(glyph === 'refresh' && spins);

  const [fresh, setFresh] = useState(true);
  // A turning refresh glyph takes `SPIN_SETTLE_MS` to complete its turn, so the notice after it
  // waits that long before the label changes.
  const turned = fresh ? start?.spins : glyph === 'refresh' && look.glyph.startsWith('notice-');
  // An emptied target is deleted without a wait, because the pill is then coming or going.
  const atOnce = target === '' || (fresh && !start);
  const delay = atOnce ? 0 : turned ? SPIN_SETTLE_MS : SWAP_DELAY_MS;

  const isDark = tone === 'dark';
  const skin = { dark: c.chrome, light: LIGHT.surface, accent: c.accent }[tone];
  const ink = isDark ? c.onChrome : LIGHT.ink;
  // On a light or accent pill, only the inbox glyph is drawn in `chromeAccent`.
  const glyphInk = isDark || glyph === 'inbox' ? c.chromeAccent : LIGHT.ink;
  const skinStyle = useAnimatedStyle(() => ({ backgroundColor: withTiming(skin, LIFT) }));
  const faint = dim && { opacity: 0.4 };

  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={name}
      aria-busy={spins}
      disabled={dim}
      onPress={onPress}
      style={({ pressed }) => [s.pillBox, pressed && !dim && !spins && s.pressed]}
    >
      <Animated.View
        style={[
          s.pillSkin,
          isDark && s.pillDark,
          tone === 'light' && s.pillLight,
          skinStyle,
          corners,
          // In a browser, taps fall through whatever part of a disabled button has nothing on it.
          !dim && s.untouchable,
        ]}
      />
      <View style={faint}>
        <GlyphSwap glyphKey={glyph} spin={spin}>
          <CapsuleGlyph name={glyph} color={glyphInk} />
        </GlyphSwap>
      </View>
      <TypedLabel
        target={target}
        delay={delay}
        startFrom={start?.text ?? ''}
        numberOfLines={1}
        room={look.room}
        style={[s.label, { color: ink }, faint]}
        onSwap={latch.onSwap}
        onSettled={(text) => {
          // From here on, the glyph on show decides how long a change waits, and no longer
          // `start`.
          setFresh(false);
          onSettled(text);
        }}
      />
      <Tail look={look} target={target} rests={rests} isDark={isDark} />
    </Pressable>
  );
}

type TailProps = Pick<MainPillProps, 'look' | 'target' | 'rests'> & { isDark: boolean };

/** What stands after the text: a counter, a chevron, a badge. */
function Tail({ look, target, rests, isDark }: TailProps) {
  const s = useCapsuleStyles();
  const c = useColors();
  // `isDark` comes from the latched tone, so the tail changes colour at the same swap as the skin,
  // even if `look.tone` is already different.
  const [ink, disc] = isDark ? [c.onChrome, chromeWash(c, 0.16)] : [LIGHT.ink, blackA(0.08)];
  return (
    <>
      {target !== '' && look.counter !== '' && (
        <Text style={{ fontFamily: Font.medium, fontSize: 13, color: chromeWash(c, 0.55) }}>
          {look.counter}
        </Text>
      )}
      <TrailingAccessory visible={rests && look.chevron}>
        <View style={[s.chevron, { backgroundColor: disc }]}>
          <IconChevronRight size={14} strokeWidth={2.4} color={ink} />
        </View>
      </TrailingAccessory>
      <TrailingAccessory visible={rests && look.unseen > 0}>
        <CapsuleBadge count={look.unseen} />
      </TrailingAccessory>
    </>
  );
}
