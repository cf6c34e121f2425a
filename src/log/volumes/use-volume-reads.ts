import { getReadStatsFor } from '@/store/reading-stats';
import { useLocalLoad } from '@/store/use-local-load';

import { type Volume, type VolumeReads } from './volume-names';

const NONE: VolumeReads = new Map();

/** How often the child has read each volume, and when last. */
export function useVolumeReads(volumes: Volume[], childId: string | null): VolumeReads {
  const ids = volumes.map(({ id }) => id);
  return useLocalLoad(() => getReadStatsFor(ids, childId), [childId, ...ids].join()).data ?? NONE;
}
