/*
 * Lays a gradient strip over one edge of its parent; it takes no touches, so what lies under it
 * can still be pressed and scrolled.
 */
import { View, type ViewStyle } from 'react-native';

import { Gradient } from './gradient';
import { useColors } from './theme';

type Side = 'bottom' | 'left' | 'right';

interface ScrollFadeProps {
  /**
   * The strip's depth: its height at the bottom, but its width at the left or right.
   */
  height?: number;
  color?: string;
  visible?: boolean;
  side?: Side;
}

const place = (side: Side, size: number): ViewStyle =>
  side === 'bottom'
    ? { left: 0, right: 0, bottom: 0, height: size }
    : { [side]: 0, top: 0, bottom: 0, width: size };

/** Fades one edge of what scrolls into the background, to show that there is more. */
export function ScrollFade({
  height = 44,
  color,
  visible = true,
  side = 'bottom',
}: ScrollFadeProps) {
  const { sheet } = useColors();
  if (!visible) return null;
  return (
    <View style={[{ position: 'absolute', pointerEvents: 'none' }, place(side, height)]}>
      <Gradient
        color={color ?? sheet}
        stops={side === 'left' ? [1, 0] : [0, 1]}
        to={side === 'bottom' ? 'bottom' : 'right'}
      />
    </View>
  );
}
