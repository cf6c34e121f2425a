import { Text as SystemText, type TextProps } from 'react-native';
import Animated from 'react-native-reanimated';

import { PENDING_TITLE } from '@/lib/book-title';

import { SaidText } from './said-text';
import { useStrings } from './use-strings';

/**
 * All text of the app: its size does not follow the system's font scale. The title that every book
 * carries until it is identified is stored in one language, and shown in the user's. An alert or a
 * live region is said by screen readers, on each platform: so those stand on a text, not on a view.
 */
export function Text({ children, ...props }: TextProps & { ref?: React.Ref<SystemText> }) {
  const isSaid = props.accessibilityRole === 'alert' || !!props.accessibilityLiveRegion;
  const Part = isSaid ? SaidText : SystemText;
  return (
    <Part allowFontScaling={false} {...props}>
      {children === PENDING_TITLE ? <PendingTitle /> : children}
    </Part>
  );
}

const PendingTitle = () => useStrings().badgePending;

export const AnimatedText = Animated.createAnimatedComponent(Text);
