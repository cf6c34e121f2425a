import { Text as SystemText, type TextProps } from 'react-native';
import Animated from 'react-native-reanimated';

import { PENDING_TITLE } from '@/lib/book-title';

import { useStrings } from './use-strings';

/**
 * All text of the app: its size does not follow the system's font scale. The title that every book
 * carries until it is identified is stored in one language, and shown in the user's.
 */
export const Text = ({ children, ...props }: TextProps & { ref?: React.Ref<SystemText> }) => (
  <SystemText allowFontScaling={false} {...props}>
    {children === PENDING_TITLE ? <PendingTitle /> : children}
  </SystemText>
);

const PendingTitle = () => useStrings().badgePending;

export const AnimatedText = Animated.createAnimatedComponent(Text);
