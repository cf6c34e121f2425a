import { useEffect, useState } from 'react';

import { type SetVolume } from '@/api/books';
import { scopeGuard } from '@/lib/scope';
import { saveSharedBooks } from '@/store/catalogue';
import { listSetShelfState, type SetVolumeState } from '@/store/sets';

import { setCatalog } from './set-refs';

export interface SetVolumes {
  volumes: SetVolumeState[];
  /** Whether `volumes` has every book that the catalogue counts among the set. */
  isComplete: boolean;
}

const NONE: SetVolumes = { volumes: [], isComplete: false };

/** Stores the volumes that this phone lacks. Returns the ids that all volumes have here. */
async function keep(catalog: SetVolume[], volumes: SetVolumeState[]): Promise<string[]> {
  const known = new Set(volumes.map(({ book }) => book.id));
  const missing = catalog.filter(({ id }) => !known.has(id));
  const kept = missing.length > 0 ? await saveSharedBooks(missing) : [];
  return [...catalog.filter(({ id }) => known.has(id)).map(({ id }) => id), ...kept];
}

/**
 * Shows the volumes of a set: first those that this phone knows, then all that the catalogue has.
 */
async function loadSetVolumes(setId: string, show: (found: SetVolumes) => void): Promise<void> {
  const guard = scopeGuard();
  let volumes = await guard(listSetShelfState(setId));
  show({ volumes, isComplete: false });
  const catalog = await guard(setCatalog(setId));
  const ids = await guard(keep(catalog, volumes));
  if (ids.some((id) => !volumes.some(({ book }) => book.id === id))) {
    volumes = await guard(listSetShelfState(setId));
  }
  const found = new Set(volumes.map(({ book }) => book.id));
  show({ volumes, isComplete: ids.length > 0 && ids.every((id) => found.has(id)) });
}

/** Loads the volumes again each time the sheet opens. */
export function useSetVolumes(setId: string, visible: boolean): SetVolumes {
  const [found, setFound] = useState({ ...NONE, setId });
  useEffect(() => {
    if (!visible) return;
    let current = true;
    loadSetVolumes(setId, (next) => current && setFound({ ...next, setId })).catch(() => {});
    return () => {
      current = false;
    };
  }, [setId, visible]);
  return found.setId === setId ? found : NONE;
}
