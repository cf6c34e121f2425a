/*
 * Draws a switch from two animated views inside a pressable. The caller holds the value: a press
 * only reports the opposite one, and the thumb moves when the new `value` comes back as a prop.
 * One shared number between 0 and 1 then drives both the track's colour and the thumb's position,
 * so they stay in step.
 */
import { useEffect } from 'react';
import { Pressable, type SwitchProps } from 'react-native';
import Animated, {
  interpolateColor,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

import { LIFT } from './capsule';
import { useColors, WHITE, whiteA } from './theme';

const WIDTH = 51;
const HEIGHT = 31;
const THUMB = 27;
/**
 * The gap around the thumb: (31 - 27) / 2 = 2.
 */
const EDGE = (HEIGHT - THUMB) / 2;

/** On or off, as a phone draws it. */
export function Switch({
  value = false,
  onValueChange,
  disabled,
  onDark = false,
  trackColor,
  thumbColor = WHITE,
  accessibilityLabel,
  testID,
  style,
}: SwitchProps & { onDark?: boolean }) {
  const { accent, switchOff } = useColors();
  const on = trackColor?.true ?? accent;
  const off = trackColor?.false ?? (onDark ? whiteA(0.35) : switchOff);
  // Starts at the current value, so a switch that is on at first is drawn on, without sliding
  // there.
  const place = useSharedValue(value ? 1 : 0);
  useEffect(() => place.set(withTiming(value ? 1 : 0, LIFT)), [value, place]);
  const trackStyle = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(place.get(), [0, 1], [String(off), String(on)]),
  }));
  // The thumb travels 51 - 27 - 4 = 20, from 2 when off to 22 when on, which leaves the same gap
  // at both ends.
  const thumbStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: EDGE + place.get() * (WIDTH - THUMB - 2 * EDGE) }],
  }));
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={accessibilityLabel}
      aria-checked={value ?? false}
      aria-disabled={!!disabled}
      disabled={!!disabled}
      testID={testID}
      onPress={() => void onValueChange?.(!value)}
      style={[{ width: WIDTH, height: HEIGHT, opacity: disabled ? 0.5 : 1 }, style]}
    >
      <Animated.View
        style={[{ height: HEIGHT, borderRadius: HEIGHT, justifyContent: 'center' }, trackStyle]}
      >
        <Animated.View
          style={[
            {
              width: THUMB,
              height: THUMB,
              borderRadius: THUMB,
              backgroundColor: thumbColor,
              boxShadow: '0px 2px 5px rgba(36,27,14,0.25)',
            },
            thumbStyle,
          ]}
        />
      </Animated.View>
    </Pressable>
  );
}
