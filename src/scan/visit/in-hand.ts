import { keepInHand } from '@/jobs/covers-in-hand';
import { inBackground } from '@/lib/in-background';

import { taskOf } from './queue';
import { type ScanShot } from './shot';
import { type Visit } from './visit';

/**
 * Whether the app still has something to do for a shot. A cover that could not be sent is tried
 * again; one that the service has failed to read is not.
 */
const isInHand = ({ status, jobId }: ScanShot) =>
  status === 'failed' ? !jobId : status !== 'done' && status !== 'unresolved';

function toKeep(visit: Visit, shot: ScanShot) {
  const foundId = shot.deepBook?.id ?? shot.candidates[0]?.book_id;
  return { ...taskOf(visit, shot, foundId), jobId: shot.jobId ?? '' };
}

/**
 * Stores the covers of an open page whenever they change, since the app may end at any time. When
 * the page closes, `handOffPending` takes over. Returns the way to stop.
 */
export function keepCovers(visit: Visit): () => void {
  let { shots, logged } = visit.get();
  let kept: ReturnType<typeof toKeep>[] = [];
  return visit.state.subscribe(() => {
    const now = visit.get();
    if (now.shots === shots && now.logged === logged) return;
    ({ shots, logged } = now);
    if (visit.closing || !visit.live()) return;
    const covers = shots.filter(isInHand).map((shot) => toKeep(visit, shot));
    if (covers.length + kept.length === 0) return;
    inBackground('scan', keepInHand(covers, kept));
    kept = covers;
  });
}
