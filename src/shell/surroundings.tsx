/*
 * Hands the app's colours, language and brand to what lies outside the pages. Each goes out in an
 * effect of its own, so a new language doesn't set the root colour again. The navigation theme is
 * put together while rendering, from a stock theme with the app's own colours laid over it.
 */
import { DarkTheme, DefaultTheme, ThemeProvider, usePathname } from 'expo-router';
import { type ReactNode, useEffect } from 'react';

import { setPageLanguage } from '@/platform/page-language';
import { showPageTitle } from '@/platform/page-title';
import { setRootColor } from '@/platform/root-color';
import { StatusBar } from '@/platform/status-bar';
import { useAppScheme, useColors } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';

/** What the phone draws around the pages follows the app's colours. */
export function Surroundings({ children }: { children: ReactNode }) {
  const c = useColors();
  const scheme = useAppScheme();
  useEffect(() => setRootColor(c.ground), [c.ground]);
  const lang = useUiLang();
  useEffect(() => setPageLanguage(lang), [lang]);
  const { brand } = useStrings().loginPage;
  const path = usePathname();
  // The effect doesn't read `path`; as a dependency it makes the title be set again after each
  // change of page.
  useEffect(() => showPageTitle(brand), [brand, path]);
  const theme = scheme === 'dark' ? DarkTheme : DefaultTheme;
  const colors = {
    ...theme.colors,
    background: c.ground,
    card: c.ground,
    text: c.ink,
    primary: c.accentText,
    border: c.line,
  };
  return (
    <ThemeProvider value={{ ...theme, colors }}>
      <StatusBar style={scheme === 'dark' ? 'light' : 'dark'} />
      {children}
    </ThemeProvider>
  );
}
