import { use, useEffect, useRef } from 'react';
import { type Text as SystemText } from 'react-native';

import { RevealInSheet } from './sheet/reveal';
import { Text } from './text';
import { Font, themedStyles } from './theme';

/**
 * Says why a sheet can't do what the user wants. The sheet scrolls to this text, because the user
 * may have pressed the sheet's button without having scrolled down to here.
 */
export function SheetError({ children }: { children: string }) {
  const s = useStyles();
  const line = useRef<SystemText>(null);
  const reveal = use(RevealInSheet);
  useEffect(() => {
    if (line.current) reveal(line.current);
  }, [children, reveal]);
  return (
    <Text ref={line} accessibilityRole="alert" style={s.error}>
      {children}
    </Text>
  );
}

const useStyles = themedStyles((c) => ({
  error: {
    marginTop: 14,
    fontFamily: Font.regular,
    fontSize: 13.5,
    lineHeight: 20,
    color: c.danger,
  },
}));
