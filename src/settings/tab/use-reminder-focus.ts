/*
 * Scrolls to a measured row and flashes a shared light value on request. focus counts requests,
 * onAnchor stores the row's position, and the effect runs once both are there.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, type ScrollView } from 'react-native';
import { useSharedValue, withDelay, withSequence, withTiming } from 'react-native-reanimated';

const ABOVE = 8;

/** Leads the eye to the reminder's row: scrolls there and lights it up twice. */
export function useReminderFocus(scroller: RefObject<ScrollView | null>) {
  const light = useSharedValue(0);
  const [asked, setAsked] = useState(0);
  const [anchor, setAnchor] = useState<number | null>(null);
  // The last request served. A request made before the layout waits for the anchor, and a later
  // layout change doesn't replay an old one.
  const shown = useRef(0);
  useEffect(() => {
    if (asked === shown.current || anchor === null) return;
    shown.current = asked;
    scroller.current?.scrollTo({ y: Math.max(0, anchor - ABOVE), animated: true });
    light.set(0);
    // Starts 380 ms after the scroll begins and is dark again after 2080 ms.
    light.set(
      withDelay(
        380,
        withSequence(
          withTiming(1, { duration: 220 }),
          withTiming(0, { duration: 260 }),
          withTiming(1, { duration: 220 }),
          withDelay(400, withTiming(0, { duration: 600 })),
        ),
      ),
    );
  }, [asked, anchor, light, scroller]);
  return {
    light,
    focus: () => setAsked((before) => before + 1),
    onAnchor: ({ nativeEvent }: LayoutChangeEvent) => setAnchor(nativeEvent.layout.y),
  };
}
