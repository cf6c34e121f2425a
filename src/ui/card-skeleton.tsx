import { type StyleProp, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';

import { Radius, useColors } from './theme';
import { useBreath } from './use-breath';

interface CardSkeletonProps {
  height?: number;
  style?: StyleProp<ViewStyle>;
}

/** Stands where a card will be. */
export function CardSkeleton({ height = 120, style }: CardSkeletonProps) {
  const { trackDim } = useColors();
  const card = { height, borderRadius: Radius.card, backgroundColor: trackDim };
  return <Animated.View style={[card, style, useBreath(0.35, 0.75, 600)]} />;
}
