import { type ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import { ChipHeight, ShelfColumn, themedStyles } from '@/ui/theme';

import { SUB_ROW_HEIGHT } from './sub-row';
import { type HidingBar } from './use-hiding-bar';

export const CHIP_BAR_HEIGHT = ChipHeight + 20;
/** Where a list begins, so that the bar doesn't cover its first row. */
export const LIST_TOP = 12 + CHIP_BAR_HEIGHT;

interface ChipBarProps {
  bar: HidingBar;
  children: ReactNode;
  /** A second line below the chips, such as the number of selected books. */
  below?: ReactNode;
}

/** Chips over the top of a list. They hide as it scrolls down and come back as it scrolls up. */
export function ChipBar({ bar: { hidden }, children, below }: ChipBarProps) {
  const s = useStyles();
  const slide = useAnimatedStyle(() => ({
    transform: [{ translateY: -hidden.value * (CHIP_BAR_HEIGHT + SUB_ROW_HEIGHT) }],
  }));
  return (
    <Animated.View style={[s.bar, slide]}>
      <View style={ShelfColumn}>
        <View style={s.chips}>{children}</View>
        {below}
      </View>
    </Animated.View>
  );
}

const useStyles = themedStyles((c) => ({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    top: 0,
    backgroundColor: c.ground,
  },
  chips: { height: CHIP_BAR_HEIGHT, justifyContent: 'center' },
}));
