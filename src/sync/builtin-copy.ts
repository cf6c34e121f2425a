import { useEffect, useSyncExternalStore } from 'react';

import { type BuiltinCopy } from '@/api/wire/sync';
import { parseJson } from '@/lib/json';
import { signal, useSignal } from '@/lib/signal';
import { kvGet, kvSet } from '@/store/kv';
import { currentUiLang, subscribeUiLang } from '@/strings';

const KEY = 'builtin_copy';

/** Blocks of text that the service may replace or switch off. */
type BuiltinBlock = 'month_report' | 'contrib_badge' | 'plan_entry';

export interface BuiltinText {
  /** False if the service has switched off the whole block. */
  enabled: boolean;
  /** Null if the service has no text for this field. Then the app shows its own. */
  get: (field: string, values?: Record<string, string | number>) => string | null;
}

const copy = signal<BuiltinCopy>({});
let loading: Promise<void> | null = null;

const isCopy = (value: unknown): value is BuiltinCopy =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

async function read(): Promise<void> {
  const stored = parseJson(await kvGet(KEY).catch(() => null));
  if (isCopy(stored)) copy.set(stored);
}

const load = () => (loading ??= read());

export async function adoptBuiltinCopy(next: unknown): Promise<void> {
  if (!isCopy(next)) return;
  await load();
  const text = JSON.stringify(next);
  if (text === JSON.stringify(copy.get())) return;
  copy.set(next);
  await kvSet(KEY, text).catch(() => undefined);
}

function textOf(block: BuiltinCopy[string] | undefined, lang: string): BuiltinText {
  const fields = block?.[lang === 'en' ? 'en' : 'zh'];
  return {
    enabled: block?.enabled !== false,
    get(field, values = {}) {
      const text = fields?.[field];
      if (typeof text !== 'string' || !text.trim()) return null;
      return Object.entries(values).reduce(
        (filled, [place, value]) => filled.replaceAll(place, () => String(value)),
        text,
      );
    },
  };
}

/** The texts as far as they are loaded, for code that only needs them once. */
export const currentBuiltinCopy = copy.get;

export function useBuiltinCopy(): BuiltinCopy {
  useEffect(() => void load(), []);
  return useSignal(copy);
}

export async function builtinText(key: BuiltinBlock): Promise<BuiltinText> {
  await load();
  return textOf(copy.get()[key], currentUiLang());
}

export function useBuiltinText(key: BuiltinBlock): BuiltinText {
  const lang = useSyncExternalStore(subscribeUiLang, currentUiLang, currentUiLang);
  return textOf(useBuiltinCopy()[key], lang);
}
