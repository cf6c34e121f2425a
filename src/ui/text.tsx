import { Text as SystemText, type TextProps } from 'react-native';
import Animated from 'react-native-reanimated';

/** All text of the app: its size does not follow the system's font scale. */
export const Text = (props: TextProps & { ref?: React.Ref<SystemText> }) => (
  <SystemText allowFontScaling={false} {...props} />
);

export const AnimatedText = Animated.createAnimatedComponent(Text);
