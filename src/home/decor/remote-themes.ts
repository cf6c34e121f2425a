import { useEffect } from 'react';

import { getServerUrl } from '@/api/server';
import { type HomeDecor } from '@/api/wire/sync';
import { parseJson } from '@/lib/json';
import { currentScopeEpoch, onLocalScopeWiped } from '@/lib/scope';
import { signal, useSignal } from '@/lib/signal';
import { prefetchImages } from '@/platform/image-cache';
import { kvGet, kvSet } from '@/store/kv';

import { type Decor } from './decor';
import { picturesOf, toTheme } from './remote-theme';

const KEY = 'home_decor';

type Payload = Required<HomeDecor>;

const NONE: Decor[] = [];

/** Themes whose pictures are all on this phone, so that none ever shows half loaded. */
const ready = signal(NONE);
/** The themes as the service sent them; null while there are none. */
let stored: Payload | null = null;
/** Rises with `prepare` and `forget`, so that an older `prepare` that ends late shows nothing. */
let generation = 0;
let loading: Promise<void> | null = null;

async function hasPictures(theme: Decor): Promise<boolean> {
  const pictures = [...new Set(picturesOf(theme))];
  return pictures.length > 0 && prefetchImages(pictures).catch(() => false);
}

async function prepare({ themes }: Payload): Promise<void> {
  const turn = ++generation;
  // The pictures' addresses begin with the server's address, so it has to be known first.
  await getServerUrl();
  const known = themes.map(toTheme).filter((theme) => theme !== null);
  const complete = await Promise.all(known.map(hasPictures));
  if (turn === generation) ready.set(known.filter((_, at) => complete[at]));
}

function forget(): void {
  stored = null;
  generation += 1;
  ready.set(NONE);
}

async function read(): Promise<void> {
  const turn = generation;
  const value = parseJson(await kvGet(KEY).catch(() => null)) as Partial<Payload> | null;
  if (turn !== generation) return;
  if (typeof value?.ver !== 'string' || !Array.isArray(value.themes)) return;
  stored = { ver: value.ver, themes: value.themes };
  void prepare(stored).catch(() => undefined);
}

const load = (): Promise<void> => (loading ??= read());

onLocalScopeWiped(() => {
  forget();
  loading = null;
});

/** The version of the themes on this phone, which the service needn't send again. */
export async function decorVer(): Promise<string | null> {
  await load();
  return stored?.ver ?? null;
}

/**
 * Takes over the themes that a sync has brought: null if there are none any more, undefined if
 * nothing has changed.
 */
export async function adoptHomeDecor(value: HomeDecor | null | undefined): Promise<void> {
  if (value === undefined) return;
  const epoch = currentScopeEpoch();
  await load();
  if (epoch !== currentScopeEpoch()) return;

  if (value === null) {
    if (!stored) return;
    forget();
    await kvSet(KEY, '').catch(() => undefined);
  } else if (!Array.isArray(value.themes) || value.ver === stored?.ver) {
    // Pictures that could not be fetched the last time get another chance.
    if (stored && stored.themes.length > 0 && ready.get().length === 0) await prepare(stored);
  } else {
    stored = { ver: value.ver, themes: value.themes };
    const kept = kvSet(KEY, JSON.stringify(stored)).catch(() => undefined);
    await Promise.all([kept, prepare(stored)]);
  }
}

export function useRemoteDecor(): Decor[] {
  useEffect(() => void load(), []);
  return useSignal(ready);
}
