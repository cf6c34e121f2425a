/*
 * Takes the larger side inset: 0 and 44 give 44.
 */
import { useSafeAreaInsets } from 'react-native-safe-area-context';

export function useNotch(): number {
  const { left, right } = useSafeAreaInsets();
  return Math.max(left, right);
}
