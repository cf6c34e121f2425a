import { type Scheme } from '@/constants/palette';

const prefersDark = window.matchMedia('(prefers-color-scheme: dark)');
let override: Scheme | null = null;

export const appearance = (): Scheme => override ?? (prefersDark.matches ? 'dark' : 'light');

export const onAppearance = (listener: (scheme: Scheme) => void): void =>
  prefersDark.addEventListener('change', () => listener(appearance()));

/** The browser's own parts (fields, what stands beside the app in a wide window) follow the page's colour scheme. */
export function overrideAppearance(scheme: Scheme | null): void {
  override = scheme;
  for (const { document } of [window, window.top!])
    document.documentElement.style.colorScheme = scheme ?? 'light dark';
}

overrideAppearance(null);
