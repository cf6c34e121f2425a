import { type Scheme } from '@/constants/palette';

const prefersDark = window.matchMedia('(prefers-color-scheme: dark)');
let override: Scheme | null = null;

export const appearance = (): Scheme => override ?? (prefersDark.matches ? 'dark' : 'light');

export const onAppearance = (listener: (scheme: Scheme) => void): void =>
  prefersDark.addEventListener('change', () => listener(appearance()));

/**
 * Sets the scheme for what the browser draws itself, such as text fields. Without `only`, a browser
 * that darkens pages would go over the user's choice.
 */
export function overrideAppearance(scheme: Scheme | null): void {
  override = scheme;
  document.documentElement.style.colorScheme = scheme ? `only ${scheme}` : 'light dark';
}

overrideAppearance(null);
