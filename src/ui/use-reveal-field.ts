import { useEffect, useRef } from 'react';
import { type ScrollView, type View } from 'react-native';

import { useHandler } from '@/lib/use-handler';
import { measureTypedField } from '@/platform/keyboard';

import { LIFT_MS } from './capsule';
import { useKeyboardHeight } from './use-keyboard-height';

const FIELD_ROOM = 16;
/** Where there is more below, the lower edge fades. */
const FADED = 28;

/** Scrolls to the field that is being typed in, once the keyboard has taken its room. */
export function useRevealField() {
  const scroll = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const seen = useRef({ y: 0, height: 0 });
  const bring = useHandler((top: number, height: number) => {
    const { y, height: room } = seen.current;
    const below = top + height + FIELD_ROOM - room;
    const above = top - FIELD_ROOM;
    if (room <= 0 || (below <= y && above >= y)) return;
    scroll.current?.scrollTo({ y: below > y ? below : Math.max(0, above), animated: true });
  });

  const keyboardUp = useKeyboardHeight() > 0;
  useEffect(() => {
    if (!keyboardUp) return;
    // The page has made room for the keyboard by then.
    const timer = setTimeout(() => {
      if (content.current) measureTypedField(content.current, bring);
    }, LIFT_MS + 16);
    return () => clearTimeout(timer);
  }, [keyboardUp, bring]);
  return {
    scroll,
    content,
    seen,
    /** Scrolls to something else in the content. */
    reveal: useHandler((part: Pick<View, 'measureLayout'>) => {
      if (!content.current) return;
      part.measureLayout(content.current, (_x, top, _width, height) => bring(top, height + FADED));
    }),
    /** The scroll view tells its offset and height. */
    see: (change: Partial<typeof seen.current>) => void Object.assign(seen.current, change),
  };
}
