import {
  type ReactNode,
  type RefObject,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { type ScrollView, TextInput, View } from 'react-native';

import { LIFT_MS } from '../capsule';
import { FadeScroll } from '../fade-scroll';
import { useKeyboardHeight } from '../use-keyboard-height';
import { useUserScroll } from '../use-user-scroll';
import { type SheetScrollHandle } from './types';

const FIELD_ROOM = 16;

interface ScrollBodyProps {
  color: string;
  inset: number;
  fill: boolean;
  onScrollY?: (y: number, userDriven: boolean) => void;
  handle?: RefObject<SheetScrollHandle | null>;
  children: ReactNode;
}

export function ScrollBody({ color, inset, fill, onScrollY, handle, children }: ScrollBodyProps) {
  const scroll = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const seen = useRef({ y: 0, height: 0 });
  const [scrollEnabled, setScrollEnabled] = useState(true);
  const user = useUserScroll();

  useImperativeHandle(handle, () => ({
    scrollBy(dy) {
      if (dy === 0) return;
      scroll.current?.scrollTo({ y: Math.max(0, seen.current.y + dy), animated: false });
    },
    setScrollEnabled,
  }));

  const keyboardUp = useKeyboardHeight() > 0;
  useEffect(() => {
    if (!keyboardUp) return;
    const reveal = () => {
      const field = TextInput.State.currentlyFocusedInput();
      if (!field || !content.current) return;
      field.measureLayout(content.current, (_x, top, _width, height) => {
        const { y, height: room } = seen.current;
        const below = top + height + FIELD_ROOM - room;
        const above = top - FIELD_ROOM;
        if (room <= 0 || (below <= y && above >= y)) return;
        scroll.current?.scrollTo({ y: below > y ? below : Math.max(0, above), animated: true });
      });
    };
    // The sheet has made room for the keyboard by then.
    const timer = setTimeout(reveal, LIFT_MS + 16);
    return () => clearTimeout(timer);
  }, [keyboardUp]);

  return (
    <FadeScroll
      ref={scroll}
      fadeColor={color}
      fadeHeight={44}
      containerStyle={[{ marginHorizontal: -inset }, fill && { height: 10_000 }]}
      contentContainerStyle={{ paddingHorizontal: inset }}
      scrollEnabled={scrollEnabled}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      onLayout={({ nativeEvent }) => void (seen.current.height = nativeEvent.layout.height)}
      onScroll={({ nativeEvent }) => {
        seen.current.y = nativeEvent.contentOffset.y;
        user.scrolled();
        onScrollY?.(seen.current.y, user.isDriven());
      }}
      {...user.handlers}
    >
      <View ref={content}>{children}</View>
    </FadeScroll>
  );
}
