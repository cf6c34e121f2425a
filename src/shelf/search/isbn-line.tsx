/*
 * Shows a book's ISBN as a small line with digits of equal width, or nothing if it is missing or
 * empty, so callers needn't check first.
 */
import { type StyleProp, type TextStyle } from 'react-native';

import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

interface IsbnLineProps {
  isbn?: string | null;
  /**
   * Applied after the base style, so its values win.
   */
  style?: StyleProp<TextStyle>;
}

/** Tells two printings of a book apart. */
export function IsbnLine({ isbn, style }: IsbnLineProps) {
  const s = useStyles();
  return isbn ? <Text style={[s.line, style]}>{`ISBN ${isbn}`}</Text> : null;
}

const useStyles = themedStyles((c) => ({
  line: {
    fontFamily: Font.regular,
    fontSize: 11,
    lineHeight: 16,
    fontVariant: ['tabular-nums'],
    color: c.ink3,
  },
}));
