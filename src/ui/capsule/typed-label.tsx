import { useEffect, useState } from 'react';
import { type StyleProp, type TextStyle } from 'react-native';

import { useLatest } from '@/lib/use-latest';

import { Text } from '../text';
import { labelSize } from './fit-one-line';
import { SWAP_DELAY_MS } from './motion';
import { isDeleting, nextTyped } from './typing';

const DELETE_MS = 16;
const TYPE_MS = 32;

interface TypedLabelProps {
  target: string;
  /** How many milliseconds the old text rests before a change starts. */
  delay?: number;
  style?: StyleProp<TextStyle>;
  /** The old text is gone, the new one begins. */
  onSwap?: () => void;
  onSettled?: (text: string) => void;
  typeOnMount?: boolean;
  /** The last capsule's text, with which this label starts. */
  startFrom?: string | null;
  numberOfLines?: number;
  /** How wide the line may be in the capsule. A longer text is written smaller. */
  room?: number | null;
}

/** A text that changes by deleting what differs and typing the rest. */
export function TypedLabel({
  target,
  delay = SWAP_DELAY_MS,
  style,
  onSwap,
  onSettled,
  typeOnMount = false,
  startFrom,
  numberOfLines = 2,
  room,
}: TypedLabelProps) {
  const [shown, setShown] = useState(startFrom ?? (typeOnMount ? '' : target));
  const latest = useLatest({ shown, delay, onSwap, onSettled });

  useEffect(() => {
    let text = latest.current.shown;
    let frame = 0;
    let last: number | undefined;
    let swapped = false;
    const swap = () => {
      if (!swapped) latest.current.onSwap?.();
      swapped = true;
    };
    const settle = () => {
      swap();
      latest.current.onSettled?.(target);
    };
    const step = (now: number) => {
      const due = isDeleting(text, target) ? DELETE_MS : TYPE_MS;
      last ??= now;
      // Frames come a little early or late. One that is half a millisecond early still changes a
      // letter, which would otherwise wait for the next frame.
      if (now - last + 0.5 >= due) {
        last = now;
        text = nextTyped(text, target);
        setShown(text);
        if (!isDeleting(text, target)) swap();
      }
      if (text === target) settle();
      else frame = requestAnimationFrame(step);
    };
    if (text === target) {
      settle();
      return;
    }
    const timer = setTimeout(() => {
      if (!isDeleting(text, target)) swap();
      frame = requestAnimationFrame(step);
    }, latest.current.delay);
    return () => {
      clearTimeout(timer);
      cancelAnimationFrame(frame);
    };
  }, [target, latest]);

  if (!shown) return null;
  return (
    <Text
      style={[style, !!room && { fontSize: labelSize(shown, room) }]}
      numberOfLines={numberOfLines}
    >
      {shown}
    </Text>
  );
}
