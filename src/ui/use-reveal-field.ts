import { type RefObject, useEffect, useRef, useState } from 'react';
import { type FocusEvent, type ScrollView, type View } from 'react-native';

import { useHandler } from '@/lib/use-handler';
import { measureTypedField } from '@/platform/keyboard';

import { LIFT_MS } from './capsule';
import { useKeyboardHeight } from './use-keyboard-height';

/** Kept free around a field. */
export const FIELD_ROOM = 16;
/**
 * A slow phone needs a while to make room for the keyboard. That is done once the scroll view's
 * height has stayed the same for this long.
 */
const REST_MS = 50;
/** Kept free below a part that `reveal` shows, because a sheet's lower edge may fade. */
const FADED = 28;

/** Scrolls to the field that is being typed in, once the keyboard has taken its room. */
export function useRevealField(given?: RefObject<ScrollView | null>) {
  const own = useRef<ScrollView>(null);
  const scroll = given ?? own;
  const content = useRef<View>(null);
  const [field, setField] = useState<number>();
  const tall = useRef(0);
  const seen = useRef({ y: 0, height: 0 });
  const resting = useRef<ReturnType<typeof setTimeout>>(undefined);
  const bring = useHandler((top: number, height: number) => {
    const { y, height: room } = seen.current;
    const below = top + height + FIELD_ROOM - room;
    const above = top - FIELD_ROOM;
    if (room <= 0 || (below <= y && above >= y)) return;
    scroll.current?.scrollTo({ y: below > y ? below : Math.max(0, above), animated: true });
  });

  const keyboardUp = useKeyboardHeight() > 0;
  const look = useHandler((onlyGrown: boolean) => {
    if (!keyboardUp || !content.current) return;
    measureTypedField(content.current, (top, height) => {
      if (!onlyGrown || height > tall.current) bring(top, height);
      tall.current = height;
    });
  });
  useEffect(() => {
    if (!keyboardUp) return;
    // Waits for the page to make room for the keyboard.
    const timer = setTimeout(() => look(false), LIFT_MS + 16);
    return () => clearTimeout(timer);
  }, [keyboardUp, field, look]);
  return {
    scroll,
    content,
    seen,
    /**
     * Properties of the scroll view. They notice when the user types in another field, and when the
     * text gets another line.
     */
    follows: {
      onFocus: ({ nativeEvent }: FocusEvent) => setField(nativeEvent.target),
      onContentSizeChange: () => look(true),
    },
    /** Scrolls to something else in the content. */
    reveal: useHandler((part: Pick<View, 'measureLayout'>) => {
      if (!content.current) return;
      part.measureLayout(content.current, (_x, top, _width, height) => bring(top, height + FADED));
    }),
    /** To be called with the scroll view's offset and height whenever they change. */
    see(change: Partial<typeof seen.current>) {
      Object.assign(seen.current, change);
      if (change.height === undefined) return;
      clearTimeout(resting.current);
      resting.current = setTimeout(() => look(false), REST_MS);
    },
  };
}
