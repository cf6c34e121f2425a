/*
 * Reads, watches and overrides the light or dark scheme through React Native.
 */
import { Appearance, type ColorSchemeName } from 'react-native';

import { type Scheme } from '@/constants/palette';

/**
 * Anything but `dark` counts as light, also null and undefined.
 */
const schemeOf = (name: ColorSchemeName | null | undefined): Scheme =>
  name === 'dark' ? 'dark' : 'light';

export const appearance = (): Scheme => schemeOf(Appearance.getColorScheme());

/**
 * Returns no way to unsubscribe, so a listener stays as long as the app runs.
 */
export const onAppearance = (listener: (scheme: Scheme) => void): void =>
  void Appearance.addChangeListener(({ colorScheme }) => listener(schemeOf(colorScheme)));

/** One scheme for the whole app; null follows the system. */
export const overrideAppearance = (scheme: Scheme | null): void =>
  Appearance.setColorScheme(scheme ?? 'unspecified');
