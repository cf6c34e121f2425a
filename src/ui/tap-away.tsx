import { Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';

import { skippedByKeys } from '@/platform/own-focus';

import { useStrings } from './use-strings';

interface TapAwayProps {
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

/** What is left free beside a sheet or a card: a tap there closes it, as Escape does. */
export const TapAway = ({ onPress, style = StyleSheet.absoluteFill }: TapAwayProps) => (
  <Pressable
    {...skippedByKeys}
    accessibilityRole="button"
    accessibilityLabel={useStrings().common.cancel}
    onPress={onPress}
    style={style}
  />
);
