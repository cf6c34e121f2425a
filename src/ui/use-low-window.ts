import { useWindowDimensions } from 'react-native';

const LOW = 600;
const WIDE = 640;

/**
 * True in a window like that of a phone on its side, or of a laptop with enlarged texts. There, two
 * things that usually stand one above the other stand side by side, since the upper one would have
 * too little room left.
 */
export const isLowWindow = (width: number, height: number): boolean =>
  height < LOW && width >= WIDE;

export function useLowWindow(): boolean {
  const { width, height } = useWindowDimensions();
  return isLowWindow(width, height);
}
