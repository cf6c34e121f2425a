/*
 * Combines a page's sheet state with a bottom sheet that has a fixed head and scrolling content.
 * `usePageSheet` supplies the frame and the way to close it, while the page adds its title,
 * content and perhaps an action. The two small text components serve the content of such pages.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { BottomSheet, type BottomSheetProps } from '../bottom-sheet';
import { SheetTitle } from '../sheet-title';
import { Text } from '../text';
import { Font, themedStyles } from '../theme';
import { type usePageSheet } from '../use-page-sheet';
import { useStrings } from '../use-strings';

/**
 * Only these sheet properties are open to a page.
 */
interface SheetPageProps extends Pick<
  BottomSheetProps,
  'action' | 'dismiss' | 'avoidKeyboard' | 'onScrollY' | 'scrollHandle'
> {
  sheet: ReturnType<typeof usePageSheet>;
  title: string;
  /** Stands with the title above what scrolls. */
  hint?: string;
  children: ReactNode;
}

/** A page of the settings: a tall sheet over the tab. */
export function SheetPage({ sheet, title, hint, children, action, ...rest }: SheetPageProps) {
  const { common } = useStrings();
  const s = useStyles();
  // Used when the page has no action of its own. A page that passes `action` replaces this button,
  // so closing then has to come from elsewhere.
  const back = { label: common.back, icon: 'back', onPress: sheet.close } as const;
  // The order of the properties matters: `rest` follows the frame and so wins where both set the
  // same one.
  return (
    <BottomSheet
      {...sheet.frame}
      fill
      scroll
      {...rest}
      action={action ?? back}
      header={
        <View style={s.head}>
          <SheetTitle>{title}</SheetTitle>
          {!!hint && <Text style={s.hint}>{hint}</Text>}
        </View>
      }
    >
      {children}
    </BottomSheet>
  );
}

/**
 * Takes a plain string and marks it as a header for screen readers.
 */
export const PageSection = ({ children }: { children: string }) => (
  <Text accessibilityRole="header" style={useStyles().section}>
    {children}
  </Text>
);

/** What stands where there is nothing to list. */
export const PageHint = ({ children }: { children: string }) => (
  <Text style={useStyles().empty}>{children}</Text>
);

const useStyles = themedStyles((c) => ({
  head: { gap: 6, paddingBottom: 14 },
  hint: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  section: {
    marginTop: 20,
    marginBottom: 8,
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 18,
    letterSpacing: 0.8,
    color: c.inkMid,
  },
  empty: {
    marginVertical: 28,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink3,
  },
}));
