/*
 * Keeps the chosen colour scheme in a signal for the screens and in the key-value store for the
 * next start, and hands it to the scheme override.
 */
import { overrideScheme } from '@/lib/scheme';
import { signal, useSignal } from '@/lib/signal';
import { kvGet, kvSet } from '@/store/kv';

const APPEARANCE_KEY = 'appearance';

export type AppearancePref = 'system' | 'light' | 'dark';

const current = signal<AppearancePref>('system');
export const useAppearancePref = () => useSignal(current);

function apply(pref: AppearancePref): void {
  overrideScheme(pref === 'system' ? null : pref);
  current.set(pref);
}

/** The splash waits for this, so that the first page appears in the chosen scheme. */
export async function loadAppearancePref(): Promise<void> {
  const stored = await kvGet(APPEARANCE_KEY).catch(() => null);
  // Any other stored value, or a failed read, leaves the signal at its initial 'system'.
  if (stored === 'light' || stored === 'dark') apply(stored);
}

export async function setAppearancePref(pref: AppearancePref): Promise<void> {
  // Comes before the write, so the new scheme shows at once and stays on even if the write
  // rejects.
  apply(pref);
  await kvSet(APPEARANCE_KEY, pref);
}
