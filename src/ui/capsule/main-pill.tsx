import { useState } from 'react';
import { Pressable, View, type ViewStyle } from 'react-native';
import Animated, {
  type AnimatedStyle,
  useAnimatedStyle,
  withTiming,
} from 'react-native-reanimated';

import { type CapsuleGlyphName } from '@/capsule';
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
import { useCapsuleStyles } from './styles';
import { TrailingAccessory } from './trailing-accessory';
import { TypedLabel } from './typed-label';

export interface PillStart extends PillLook {
  /** The glyph still turns, as the pill before it did. */
  spins: boolean;
}

interface MainPillProps {
  look: PillLook;
  /** What a screen reader says, where the label is cut. */
  name?: string;
  /** What the label types towards; the look's text, or nothing while the pill comes and goes. */
  target: string;
  /** The look of the pill that it takes over from. */
  start: PillStart | null;
  spins: boolean;
  dim: boolean;
  labelWidth: number;
  /** What an action's text must fit into; a notice is cut before. */
  room?: number;
  /** The notice's place in its run. */
  counter: string;
  chevron: boolean;
  unseen: number;
  corners: AnimatedStyle<ViewStyle>;
  onSettled: (text: string, glyph: CapsuleGlyphName) => void;
  onPress: () => void;
}

const keyOf = ({ glyph, tone }: PillLook) => `${glyph} ${tone}`;

export function MainPill({
  look,
  name,
  target,
  start,
  spins,
  dim,
  labelWidth,
  room,
  counter,
  chevron,
  unseen,
  corners,
  onSettled,
  onPress,
}: MainPillProps) {
  const s = useCapsuleStyles();
  const c = useColors();
  const latch = useGlyphLatch(
    look,
    keyOf(look),
    start ? { value: start, key: keyOf(start) } : undefined,
  );
  useSwapAlone(keyOf(look), target, latch.onSwap, start?.text);
  const { glyph, tone } = latch.shown;
  const spin = useSpinSettle(glyph === 'refresh' && spins);

  const [fresh, setFresh] = useState(true);
  const turned = fresh ? start?.spins : glyph === 'refresh' && look.glyph.startsWith('notice-');
  const atOnce = target === '' || (fresh && !start);
  const delay = atOnce ? 0 : turned ? SPIN_SETTLE_MS : SWAP_DELAY_MS;

  const isDark = tone === 'dark';
  const skin = { dark: c.chrome, light: LIGHT.surface, accent: c.accent }[tone];
  const ink = isDark ? c.onChrome : LIGHT.ink;
  const glyphInk = isDark || glyph === 'inbox' ? c.chromeAccent : LIGHT.ink;
  const skinStyle = useAnimatedStyle(() => ({ backgroundColor: withTiming(skin, LIFT) }));
  const faint = dim && { opacity: 0.4 };

  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={name ?? look.text}
      aria-busy={spins}
      disabled={dim}
      onPress={onPress}
      style={({ pressed }) => [s.pillBox, pressed && !dim && !spins && s.pressed]}
    >
      <Animated.View
        style={[s.pillSkin, tone === 'light' && s.pillLight, skinStyle, corners, s.untouchable]}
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
        room={room}
        style={[s.label, { color: ink, maxWidth: labelWidth }, faint]}
        onSwap={latch.onSwap}
        onSettled={(text) => {
          setFresh(false);
          onSettled(text, look.glyph);
        }}
      />
      {counter !== '' && (
        <Text style={{ fontFamily: Font.medium, fontSize: 13, color: chromeWash(c, 0.55) }}>
          {counter}
        </Text>
      )}
      <TrailingAccessory visible={chevron}>
        <View style={[s.chevron, { backgroundColor: isDark ? chromeWash(c, 0.16) : blackA(0.08) }]}>
          <IconChevronRight size={14} strokeWidth={2.4} color={ink} />
        </View>
      </TrailingAccessory>
      <TrailingAccessory visible={unseen > 0}>
        <CapsuleBadge count={unseen} />
      </TrailingAccessory>
    </Pressable>
  );
}
