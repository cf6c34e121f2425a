import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { TouchThrough } from '../touch-through';

const GROW = { duration: 340, easing: Easing.bezier(0.4, 0, 0.2, 1) };
const LONGEST_MS = 900;

const Settled = createContext(true);

/** False while the sheet still grows. Parts of it that measure themselves wait until it is done. */
export const useSheetSettled = () => use(Settled);

interface SheetGrowProps {
  /** The height until now; 0 when there was none to grow from. */
  from: number;
  /** As tall as a sheet can be. */
  full: number;
  children: (onHeight: (height: number) => void) => ReactNode;
}

/** Lets a sheet that becomes taller start at its old height, and grow from there. */
export function SheetGrow({ from: before, full, children }: SheetGrowProps) {
  const [from] = useState(before);
  const [phase, setPhase] = useState<'waiting' | 'growing' | 'settled'>(
    from > 0 ? 'waiting' : 'settled',
  );
  const pushed = useSharedValue(from > 0 ? Math.max(0, full - from) : 0);
  useEffect(() => {
    const timer = setTimeout(() => setPhase('settled'), LONGEST_MS);
    return () => clearTimeout(timer);
  }, []);

  const grow = (height: number) => {
    if (phase !== 'waiting') return;
    const missing = Math.max(0, height - from);
    pushed.set(missing);
    setPhase(missing < 1 ? 'settled' : 'growing');
    if (missing < 1) return pushed.set(0);
    const settle = () => setPhase('settled');
    pushed.set(withTiming(0, GROW, (finished) => finished && scheduleOnRN(settle)));
  };
  const style = useAnimatedStyle(() => ({ transform: [{ translateY: pushed.get() }] }));
  return (
    <Settled value={phase === 'settled'}>
      <TouchThrough style={[{ flexShrink: 1 }, style]}>{children(grow)}</TouchThrough>
    </Settled>
  );
}
