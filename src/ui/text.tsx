import { Text as SystemText, type TextProps } from 'react-native';
import Animated from 'react-native-reanimated';

import { PENDING_TITLE } from '@/lib/book-title';
import { fromTheLeft } from '@/strings/from-the-left';

import { inOwnElements } from './own-elements';
import { SaidText } from './said-text';
import { useStrings } from './use-strings';

/**
 * All text of the app: its size does not follow the system's font scale. The title that every book
 * has until it is identified is stored in one language; here it is shown in the user's. On every
 * platform, screen readers say a text that is an alert or a live region. With a view, that works
 * only on some of them, so give the role to a text.
 */
export function Text({ children, ...props }: TextProps & { ref?: React.Ref<SystemText> }) {
  const isSaid = props.accessibilityRole === 'alert' || !!props.accessibilityLiveRegion;
  const Part = isSaid ? SaidText : SystemText;
  // Components join such lines themselves, as in "Mia · 4 years". Other texts may be a family's own, and
  // begin on the side where they are read from.
  const isLine = typeof children === 'string' && children.includes(' · ');
  const shown = isLine ? fromTheLeft(children) : children;
  return (
    <Part allowFontScaling={false} {...props}>
      {children === PENDING_TITLE ? <PendingTitle /> : inOwnElements(shown)}
    </Part>
  );
}

const PendingTitle = () => inOwnElements([useStrings().badgePending]);

export const AnimatedText = Animated.createAnimatedComponent(Text);
