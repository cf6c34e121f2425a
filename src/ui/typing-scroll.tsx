import { type RefObject } from 'react';
import { type ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';

import { FloatingCapsuleInset } from './capsule';
import { FadeScroll, type FadeScrollProps } from './fade-scroll';
import { useColors } from './theme';
import { useKeyboardHeight } from './use-keyboard-height';
import { FIELD_ROOM, useRevealField } from './use-reveal-field';

interface TypingScrollProps extends Omit<FadeScrollProps, 'style' | 'contentContainerStyle'> {
  ref?: RefObject<ScrollView | null>;
  /** The style of the view around the content. */
  style?: StyleProp<ViewStyle>;
  /** Kept free below the content while nobody types. */
  below: number;
}

/**
 * Scrolls a page on which somebody types. While the keyboard is open, the scroll view ends above it
 * and the page's button, and scrolls to the field. Only browsers would scroll there by themselves.
 */
export function TypingScroll({
  ref,
  style,
  below,
  fadeColor,
  children,
  onLayout,
  onScroll,
  onContentSizeChange,
  ...scrollProps
}: TypingScrollProps) {
  const { ground } = useColors();
  const keyboard = useKeyboardHeight();
  const { scroll, content, see, follows } = useRevealField(ref);
  return (
    <FadeScroll
      ref={scroll}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      {...scrollProps}
      onFocus={follows.onFocus}
      onContentSizeChange={(width, height) => {
        follows.onContentSizeChange();
        onContentSizeChange?.(width, height);
      }}
      onLayout={(event) => {
        see({ height: event.nativeEvent.layout.height });
        onLayout?.(event);
      }}
      onScroll={(event) => {
        see({ y: event.nativeEvent.contentOffset.y });
        onScroll?.(event);
      }}
      fadeColor={fadeColor ?? ground}
      fadeHeight={keyboard && FIELD_ROOM}
      containerStyle={{ flex: 1, marginBottom: keyboard && keyboard + FloatingCapsuleInset }}
      contentContainerStyle={{ flexGrow: 1 }}
    >
      <View
        ref={content}
        style={[{ flexGrow: 1 }, style, { paddingBottom: keyboard ? FIELD_ROOM : below }]}
      >
        {children}
      </View>
    </FadeScroll>
  );
}
