import { useState } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';

import { Text } from '@/ui/text';
import { TextProbe } from '@/ui/text-probe';

const toHalf = (size: number) => Math.floor(size * 2) / 2;

interface Fit {
  size: number;
  limit: number;
  /** The smallest font size that can still be read, as a part of `size`. */
  minScale: number;
}

const fitting = (width: number, { size, limit }: Fit) =>
  Math.min(size, toHalf((size * (limit - 2)) / width));

/** The text broken at its first space. Null if it has no space, or has a line break already. */
export const inTwoLines = (text: string): string | null =>
  !text.includes('\n') && text.includes(' ') ? text.replace(' ', '\n') : null;

/**
 * The size at which a text fits, and whether it takes two lines for it. The widths are those at the
 * full size; `broken` is that of the text in two lines.
 */
export function fitText(whole: number, broken: number | null, fit: Fit) {
  const least = fit.size * fit.minScale;
  const breaks = broken !== null && fitting(whole, fit) < least;
  return { breaks, size: Math.max(least, fitting(breaks ? broken : whole, fit)) };
}

interface FitTextProps extends Fit {
  text: string;
  style: StyleProp<TextStyle>;
  /** The line height divided by the font size. */
  ratio: number;
  wraps?: boolean;
}

/** A text that is made smaller until it fits; nothing is seen of it before its width is known. */
export function FitText({ text, style, ratio, wraps = true, ...fit }: FitTextProps) {
  const [widths, setWidths] = useState<Record<string, number>>({});
  const broken = wraps ? inTwoLines(text) : null;
  const sized = (size: number): TextStyle => ({
    fontSize: size,
    lineHeight: Math.round(size * ratio),
    letterSpacing: ((StyleSheet.flatten(style).letterSpacing ?? 0) * size) / fit.size,
  });
  const full = [style, sized(fit.size)];

  const keyOf = (form: string) => `${fit.size} ${form}`;
  const whole = widths[keyOf(text)];
  const brokenWidth = broken === null ? null : widths[keyOf(broken)];
  const isMeasured = !!whole && brokenWidth !== undefined;
  const fitted = isMeasured ? fitText(whole, brokenWidth, fit) : { breaks: false, size: fit.size };
  const shown = fitted.breaks && broken !== null ? broken : text;
  return (
    <>
      {[text, broken].map(
        (form) =>
          form && (
            <TextProbe
              key={keyOf(form)}
              text={form}
              style={full}
              onWidth={(width) => setWidths((known) => ({ ...known, [keyOf(form)]: width }))}
            />
          ),
      )}
      <Text
        // A browser may translate the text, and make it longer than the one that was measured.
        numberOfLines={wraps ? 2 : shown.split('\n').length}
        style={[style, sized(fitted.size), !isMeasured && { opacity: 0 }]}
      >
        {shown}
      </Text>
    </>
  );
}
