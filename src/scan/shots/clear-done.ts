import { useEffect, useRef } from 'react';

import { removeShot, shotById } from '../visit/queue';
import { type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';

const STAYS_MS = 2000;

/** Takes a settled shot off the strip and counts it, unless a tap or the timer has done so. */
export function clearDone(visit: Visit, id: string): void {
  if (shotById(visit, id)?.status !== 'done') return;
  removeShot(visit, id);
  visit.put({ doneCount: visit.get().doneCount + 1 });
}

/** Leaves settled shots on the strip for a moment, so that the user sees what they have come to. */
export function useClearDone(visit: Visit, shots: ScanShot[]): void {
  const timed = useRef(new Set<string>());
  useEffect(() => {
    for (const { id, status } of shots) {
      if (status !== 'done' || timed.current.has(id)) continue;
      timed.current.add(id);
      setTimeout(() => {
        timed.current.delete(id);
        clearDone(visit, id);
      }, STAYS_MS);
    }
  }, [visit, shots]);
}
