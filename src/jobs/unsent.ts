import { countWaitingPhotos } from '@/store/waiting-photos';
import { pendingCount } from '@/sync';

import { countLosses } from './job-store';

/** All that would be lost with this phone's copy of the family's data; null when that can't be read. */
export function countUnsent(): Promise<number | null> {
  const counts = Promise.all([pendingCount(), countWaitingPhotos(), countLosses()]);
  return counts.then(
    (found) => found.reduce((sum, count) => sum + count),
    () => null,
  );
}
