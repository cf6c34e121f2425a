/*
 * Draws a sheet's heading, which screen readers announce as a header; the caller's `style` comes
 * last and so wins over the title's own size and colour.
 */
import { type TextProps } from 'react-native';

import { Text } from './text';
import { Font, ON_DARK, themedStyles } from './theme';

/** What a sheet is about. */
export function SheetTitle({ dark = false, style, ...text }: TextProps & { dark?: boolean }) {
  const s = useStyles();
  return <Text accessibilityRole="header" {...text} style={[s.title, dark && s.onDark, style]} />;
}

const useStyles = themedStyles((c) => ({
  title: { fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  onDark: { color: ON_DARK.ink },
}));
