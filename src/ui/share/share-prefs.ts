import { useEffect } from 'react';

import { parseJson } from '@/lib/json';
import { signal, useSignal } from '@/lib/signal';
import { kvGet, kvSet } from '@/store/kv';

/** What every card shows of the child and its books. */
export interface SharePrefs {
  name: boolean;
  covers: boolean;
  age: boolean;
}

const KEY = 'share_card_prefs';
const DEFAULTS: SharePrefs = { name: true, covers: true, age: false };

const prefs = signal(DEFAULTS);

async function readPrefs() {
  const before = prefs.get();
  const stored = parseJson(await kvGet(KEY)) as Partial<SharePrefs> | null;
  // A switch that was touched meanwhile is newer than what was stored.
  if (prefs.get() === before) prefs.set({ ...DEFAULTS, ...stored });
}

const toggle = (key: keyof SharePrefs) => (value: boolean) => {
  prefs.set({ ...prefs.get(), [key]: value });
  void kvSet(KEY, JSON.stringify(prefs.get())).catch(() => undefined);
};

export type TogglePref = typeof toggle;

/** The switches, read again whenever a card is shown. */
export function useSharePrefs(active: boolean): { prefs: SharePrefs; toggle: TogglePref } {
  useEffect(() => {
    if (active) void readPrefs().catch(() => undefined);
  }, [active]);
  return { prefs: useSignal(prefs), toggle };
}
