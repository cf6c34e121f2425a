import { Font } from '@/constants/font';

const WEIGHTS: Record<string, string> = {
  [Font.regular]: '400',
  [Font.medium]: '500',
  [Font.semibold]: '600',
  [Font.bold]: '700',
};

/**
 * Gives each style the weight of its font. Otherwise Chinese letters, which come from the system's
 * font, would not be bold in a title.
 */
export function withWeights<T>(styles: T): T {
  for (const style of Object.values(styles as Record<string, Record<string, unknown>>)) {
    const weight = WEIGHTS[style.fontFamily as string];
    if (weight) style.fontWeight = weight;
  }
  return styles;
}
