import { createContext, use } from 'react';

import { type Scheme } from '@/constants/palette';
import { appearance, onAppearance, overrideAppearance } from '@/platform/appearance';

import { signal, useSignal } from './signal';

const system = signal<Scheme>(appearance());
onAppearance(system.set);

export const currentScheme = system.get;

/**
 * Call this after the appearance was overridden: screens then change at once, without waiting for
 * the system's event.
 */
export const syncSchemeFromAppearance = (): void => system.set(appearance());

/** One scheme for the whole app, at once; null follows the system. */
export function overrideScheme(scheme: Scheme | null): void {
  overrideAppearance(scheme);
  syncSchemeFromAppearance();
}

/** Forces one scheme on everything inside this context, such as images made for sharing. */
export const ForcedScheme = createContext<Scheme | null>(null);

export function useAppScheme(): Scheme {
  const forced = use(ForcedScheme);
  const followed = useSignal(system);
  return forced ?? followed;
}
