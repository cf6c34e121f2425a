import { css } from 'react-native-reanimated';

/** The look of things that are still loading: they grow fainter and clearer, again and again. */
export const breath = (from: number, to: number, duration: number) => ({
  animationName: css.keyframes({ from: { opacity: from }, to: { opacity: to } }),
  animationDuration: duration,
  animationDirection: 'alternate' as const,
  animationIterationCount: 'infinite' as const,
  animationTimingFunction: 'ease-in-out' as const,
});
