import { useEffect } from 'react';

import { parseJson } from '@/lib/json';
import { onLocalScopeWiped } from '@/lib/scope';
import { signal, useSignal } from '@/lib/signal';
import { kvGet, kvKeep } from '@/store/kv';

import { type FamilyOverview } from './wire/family';

export type { FamilyOverview } from './wire/family';

const KEY = 'family_overview';

const overview = signal<FamilyOverview | null>(null);
/** Whether the overview was read or set. From then on, the stored one isn't read any more. */
let known = false;

const isCount = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0;

function normalize(value: unknown): FamilyOverview | null {
  const { children, shelf, logs } = (value ?? {}) as Partial<FamilyOverview>;
  if (!isCount(children) || !isCount(shelf) || !isCount(logs)) return null;
  return { children: Math.floor(children), shelf: Math.floor(shelf), logs: Math.floor(logs) };
}

function show(next: FamilyOverview | null): void {
  known = true;
  if (JSON.stringify(next) !== JSON.stringify(overview.get())) overview.set(next);
}

async function load(): Promise<void> {
  if (known) return;
  const stored = normalize(parseJson(await kvGet(KEY).catch(() => null)));
  if (!known) show(stored);
}

/**
 * Keeps how much the family has, as the service has counted it. Before the first download, the
 * phone can't tell in any other way whether the family has anything.
 */
export async function setFamilyOverview(value: unknown): Promise<void> {
  const next = normalize(value);
  if (!next) return;
  show(next);
  await kvKeep(KEY, JSON.stringify(next));
}

export const resetFamilyOverviewMemory = (): void => show(null);
onLocalScopeWiped(resetFamilyOverviewMemory);

export function useFamilyOverview(): FamilyOverview | null {
  useEffect(() => void load(), []);
  return useSignal(overview);
}
