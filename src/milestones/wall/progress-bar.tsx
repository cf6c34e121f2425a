/*
 * Draws a thin bar, filled from the left by the given share.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';

import { themedStyles } from '@/ui/theme';

interface ProgressBarProps {
  /** 0 to 1. */
  progress: number;
  style?: StyleProp<ViewStyle>;
}

/**
 * Rounds to whole percents and treats more than 1 as full: 0.333 gives 33%, and 1.4 gives 100%.
 * Only the upper end is capped.
 */
export function ProgressBar({ progress, style }: ProgressBarProps) {
  const s = useStyles();
  return (
    <View style={[s.track, style]}>
      <View style={[s.done, { width: `${Math.round(Math.min(1, progress) * 100)}%` }]} />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  track: { height: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: c.track },
  done: { height: 4, borderRadius: 2, backgroundColor: c.accent },
}));
