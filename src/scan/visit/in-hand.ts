import { keepInHand } from '@/jobs/covers-in-hand';
import { inBackground } from '@/lib/in-background';

import { taskOf } from './queue';
import { type ScanShot } from './shot';
import { type Visit } from './visit';

/** A cover that couldn't be sent waits for another try; one that was read in vain waits for nothing. */
const isInHand = ({ status, jobId }: ScanShot) =>
  status === 'failed' ? !jobId : status !== 'done' && status !== 'unresolved';

function toKeep(visit: Visit, shot: ScanShot) {
  const foundId = shot.deepBook?.id ?? shot.candidates[0]?.book_id;
  return { ...taskOf(visit, shot, foundId), jobId: shot.jobId ?? '' };
}

/**
 * Keeps the covers of an open page, which may end at any time, until they are handed off; what it
 * returns ends that.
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
