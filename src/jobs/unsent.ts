import { countWaitingPhotos } from '@/store/waiting-photos';
import { pendingCount } from '@/sync';

import { countLosses } from './job-store';

/**
 * How many changes, photos and jobs would be lost with this phone's copy of the family's data. Null
 * when they can't be counted.
 */
export function countUnsent(): Promise<number | null> {
  const counts = Promise.all([pendingCount(), countWaitingPhotos(), countLosses()]);
  return counts.then(
    (found) => found.reduce((sum, count) => sum + count),
    () => null,
  );
}
