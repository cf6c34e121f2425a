/*
 * Draws a rounded, dim block that pulses in place of a card. With reduced motion it stands still.
 * The caller's style follows the card's own, so it can override the height.
 */
import { type StyleProp, type ViewStyle } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

import { breath } from './breath';
import { Radius, useColors } from './theme';

interface CardSkeletonProps {
  height?: number;
  style?: StyleProp<ViewStyle>;
}

/**
 * Built once for the module and shared by the skeletons.
 */
const waiting = breath(0.35, 0.75, 600);

/** Stands where a card will be. */
export function CardSkeleton({ height = 120, style }: CardSkeletonProps) {
  const moves = !useReducedMotion();
  const { trackDim } = useColors();
  const card = { height, borderRadius: Radius.card, backgroundColor: trackDim };
  return <Animated.View style={[card, style, moves && waiting]} />;
}
