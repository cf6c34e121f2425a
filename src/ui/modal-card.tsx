/*
 * Fades a card and its scrim in and out over the page. The effect drives one shared value,
 * `shown`, towards 1 or 0, and both animated styles read it, so card and scrim can't drift apart.
 * Closing takes two steps: `visible` turns false and starts the fade-out, and the end of that
 * calls `leave`.
 */
import { type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { FADE_IN_MS, FADE_OUT_MS, liftEasing } from './capsule';
import { TapAway } from './tap-away';
import { Radius, themedStyles } from './theme';
import { useMounted } from './use-mounted';
import { WindowLayer } from './window-layer';

interface ModalCardProps {
  visible: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** A small card in the middle of the screen, for a choice that needs no sheet. */
export function ModalCard({ visible, onClose, children }: ModalCardProps) {
  const s = useStyles();
  const { mounted, leave } = useMounted(visible);
  const shown = useSharedValue(0);
  useEffect(() => {
    if (!mounted) return;
    const fade = { duration: visible ? FADE_IN_MS : FADE_OUT_MS, easing: liftEasing };
    shown.set(
      withTiming(visible ? 1 : 0, fade, (finished) => {
        // `finished` is false if another animation takes over, such as when the card is shown
        // again halfway out, and then it must stay. The callback runs on the UI thread, so `leave`
        // has to be scheduled on React Native's.
        if (finished && !visible) scheduleOnRN(leave);
      }),
    );
  }, [mounted, visible, shown, leave]);
  const scrimStyle = useAnimatedStyle(() => ({ opacity: shown.get() }));
  // Halfway, at 0.5, the card has half its opacity and a scale of 0.96 + 0.02 = 0.98.
  const cardStyle = useAnimatedStyle(() => ({
    opacity: shown.get(),
    transform: [{ scale: 0.96 + 0.04 * shown.get() }],
  }));
  if (!mounted) return null;
  // While fading out, `box-only` keeps touches from the card and the scrim, so a late tap chooses
  // nothing.
  return (
    <WindowLayer onBack={onClose} open={visible}>
      <View pointerEvents={visible ? 'box-none' : 'box-only'} style={s.fill}>
        <Animated.View style={[s.fill, s.scrim, scrimStyle]}>
          <TapAway onPress={onClose} />
        </Animated.View>
        <View pointerEvents="box-none" style={s.middle}>
          <Animated.View style={[s.card, cardStyle]}>{children}</Animated.View>
        </View>
      </View>
    </WindowLayer>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  fill: StyleSheet.absoluteFill,
  scrim: { backgroundColor: c.scrim },
  middle: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 32,
  },
  card: {
    width: '100%',
    maxWidth: 340,
    borderRadius: Radius.cardLg,
    overflow: 'hidden',
    backgroundColor: c.surface,
    ...shadows.nav,
  },
}));
