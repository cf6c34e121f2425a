import { useWindowDimensions } from 'react-native';

const LOW = 480;
const WIDE = 640;

/**
 * True in a window like that of a phone on its side. There, two things that usually stand one above
 * the other stand side by side, since the upper one would have no room left.
 */
export function useLowWindow(): boolean {
  const { width, height } = useWindowDimensions();
  return height < LOW && width >= WIDE;
}
