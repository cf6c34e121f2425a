import { countWaitingPhotos } from '@/store/waiting-photos';
import { pendingCount } from '@/sync';

import { countLosses } from './job-store';

/** All that would be lost with this phone's copy of the family's data; what can't be read counts as nothing. */
export async function countUnsent(): Promise<number> {
  const counts = [pendingCount(), countWaitingPhotos(), countLosses()];
  const found = await Promise.all(counts.map((count) => count.catch(() => 0)));
  return found.reduce((sum, count) => sum + count);
}
