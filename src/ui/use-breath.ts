import { useReducedMotion } from 'react-native-reanimated';

/** Grows fainter and clearer for as long as something loads. */
export function useBreath(from: number, to: number, duration: number) {
  if (useReducedMotion()) return null;
  return {
    animationName: { from: { opacity: from }, to: { opacity: to } },
    animationDuration: duration,
    animationDirection: 'alternate' as const,
    animationIterationCount: 'infinite' as const,
    animationTimingFunction: 'ease-in-out' as const,
  };
}
