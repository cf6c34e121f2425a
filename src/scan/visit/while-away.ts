import { keepInHand } from '@/jobs/covers-in-hand';
import { inBackground } from '@/lib/in-background';
import { isAppActive, onAppActive } from '@/platform/app-state';

import { taskOf } from './queue';
import { type ScanShot } from './shot';
import { type Visit } from './visit';

const NONE: ScanShot[] = [];

/** A cover that couldn't be sent waits for another try; one that was read in vain waits for nothing. */
const isInHand = ({ status, jobId }: ScanShot) =>
  status === 'failed' ? !jobId : status !== 'done' && status !== 'unresolved';

function toKeep(visit: Visit, shot: ScanShot) {
  const foundId = shot.deepBook?.id ?? shot.candidates[0]?.book_id;
  return { ...taskOf(visit, shot, foundId), jobId: shot.jobId ?? '' };
}

/** Keeps the covers of an open page as long as the app is away; what it returns ends that. */
export function keepWhileAway(visit: Visit): () => void {
  let kept = NONE;
  const follow = () => {
    const shots = isAppActive() || visit.closing || !visit.live() ? NONE : visit.get().shots;
    // Another page may have covers in hand.
    if (shots === kept || shots.length + kept.length === 0) return;
    kept = shots;
    inBackground('scan', keepInHand(shots.filter(isInHand).map((shot) => toKeep(visit, shot))));
  };
  const leave = [onAppActive(follow), visit.state.subscribe(follow)];
  return () => {
    leave.forEach((stop) => stop());
    follow();
  };
}
