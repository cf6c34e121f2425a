import { StyleSheet, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { DARK, LIGHT, type Palette, paletteFor, type Scheme } from '@/constants/palette';
import { currentScheme, useAppScheme } from '@/lib/scheme';

import { withWeights } from './font-weights';

export * from '@/constants/font';
export * from '@/constants/metrics';
export * from '@/constants/palette';
export { currentScheme, ForcedScheme, useAppScheme } from '@/lib/scheme';

/** Style fragments that lift a surface: soft shadows in the light, thin outlines in the dark. */
type ThemeShadows = Record<'card' | 'nav' | 'capsule' | 'accentBtn' | 'feature', ViewStyle>;

const outline = (color: string): ViewStyle => ({
  outlineWidth: 1,
  outlineStyle: 'solid',
  outlineColor: color,
});

const SHADOWS: Record<Scheme, ThemeShadows> = {
  light: {
    card: { boxShadow: '0px 4px 18px rgba(36,27,14,0.06)' },
    nav: { boxShadow: '0px 6px 24px rgba(36,27,14,0.12)' },
    capsule: { boxShadow: '0px 6px 12px rgba(36,27,14,0.16)' },
    accentBtn: { boxShadow: '0px 8px 40px rgba(245,166,35,0.45)' },
    feature: {},
  },
  dark: {
    card: outline(DARK.rim),
    nav: outline(DARK.rim),
    capsule: { boxShadow: '0px 5px 24px rgba(0,0,0,0.55)' },
    accentBtn: { boxShadow: '0px 8px 40px rgba(245,166,35,0.3)' },
    feature: outline(DARK.featureRim),
  },
};

export const useColors = (): Palette => paletteFor(useAppScheme());

/** For code outside a render: the colours of the app's scheme, even inside a `ForcedScheme`. */
export const currentColors = (): Palette => paletteFor(currentScheme());

type Styles<T> = T & StyleSheet.NamedStyles<T>;

/**
 * A module's style sheet, built once for each scheme when the module loads:
 * const useStyles = themedStyles((c, shadows) => ({ card: { backgroundColor: c.surface } }));
 */
export function themedStyles<T extends StyleSheet.NamedStyles<T>>(
  build: (palette: Palette, shadows: ThemeShadows, scheme: Scheme) => Styles<T>,
) {
  const sheets = {
    light: StyleSheet.create<T>(withWeights(build(LIGHT, SHADOWS.light, 'light'))),
    dark: StyleSheet.create<T>(withWeights(build(DARK, SHADOWS.dark, 'dark'))),
  };
  return Object.assign(() => sheets[useAppScheme()], { sheets });
}

/** For images that are drawn light whatever the scheme is. */
export const fixedLightStyles = <T extends StyleSheet.NamedStyles<T>>(
  build: (palette: Palette, shadows: ThemeShadows) => Styles<T>,
): T => StyleSheet.create<T>(withWeights(build(LIGHT, SHADOWS.light)));

/** What scrolling content on tab screens leaves free below for the tab bar and the capsule. */
export const useCapsuleInset = (): number => 178 + Math.max(0, useSafeAreaInsets().bottom - 34);
