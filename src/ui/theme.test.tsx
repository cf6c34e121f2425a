/*
 * Checks that colours and style sheets follow the app's scheme, except inside a `ForcedScheme`,
 * and that the colour helpers give exact values. The first test draws the same hook with and
 * without the wrapper, then switches the app to dark and compares the two.
 */
import { act, renderHook } from '@testing-library/react-native';
import { type ReactNode } from 'react';

import { regionOf } from '@/constants/edition';
import { blockTone } from '@/constants/share-colors';
import { syncSchemeFromAppearance } from '@/lib/scheme';
import { overrideAppearance } from '@/platform/appearance';

import {
  chromeWash,
  currentColors,
  DARK,
  ForcedScheme,
  hexA,
  LIGHT,
  spotColor,
  themedStyles,
  useColors,
  wash,
} from './theme';

// The scheme lives inside the factory because jest lifts this call above the imports.
// `onAppearance` registers no listener here, so after an override the test has to call
// `syncSchemeFromAppearance` itself.
jest.mock('@/platform/appearance', () => {
  let scheme = 'light';
  return {
    appearance: () => scheme,
    onAppearance: () => undefined,
    overrideAppearance: (next: string) => void (scheme = next),
  };
});

test('screens follow the chosen scheme at once; what is made for sharing stays light', () => {
  const build = jest.fn((c: typeof LIGHT) => ({ card: { backgroundColor: c.surface } }));
  const useStyles = themedStyles(build);
  const useDrawn = () => ({ colors: useColors(), card: useStyles().card.backgroundColor });
  const page = renderHook(useDrawn);
  const shared = renderHook(useDrawn, {
    wrapper: ({ children }: { children: ReactNode }) => (
      <ForcedScheme value="light">{children}</ForcedScheme>
    ),
  });
  act(() => {
    overrideAppearance('dark');
    syncSchemeFromAppearance();
  });
  expect(page.result.current).toEqual({ colors: DARK, card: DARK.surface });
  expect(shared.result.current).toEqual({ colors: LIGHT, card: LIGHT.surface });
  expect(currentColors()).toBe(DARK);
  // Once for light and once for dark, both when `themedStyles` was called; neither the two hooks
  // nor the switch to dark built a sheet again.
  expect(build).toHaveBeenCalledTimes(2);
});

// The hex digits F5, A6 and 23 become 245, 166 and 35. Spots 1 and 9 share a colour, as do 8 and
// 0, and -1 still gets one. Regions ignore case and outer spaces, and an empty one counts as
// global.
test.each([
  [wash(LIGHT, 0.07), 'rgba(36,27,14,0.07)'],
  [chromeWash(DARK, 0.16), 'rgba(36,27,14,0.16)'],
  [hexA('#F5A623', 0.3), 'rgba(245,166,35,0.3)'],
  [[1, 8, 9, 0, -1].map(spotColor).join(), '#F5A623,#E84393,#F5A623,#E84393,#C9A100'],
  [blockTone('9f1c2d34-book'), '#2F3E66'],
  [[' CN ', 'us', ''].map(regionOf).join(), 'cn,global,global'],
])('%s', (got, expected) => expect(got).toBe(expected));
