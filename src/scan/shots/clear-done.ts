import { useEffect, useRef } from 'react';

import { removeShot, shotById } from '../visit/queue';
import { type ScanShot } from '../visit/shot';
import { type Visit } from '../visit/visit';

const STAYS_MS = 2000;

/** A settled shot leaves the strip, once. */
export function clearDone(visit: Visit, id: string): void {
  if (shotById(visit, id)?.status !== 'done') return;
  removeShot(visit, id);
  visit.put({ doneCount: visit.get().doneCount + 1 });
}

/** The user has a moment to see what a shot has come to. */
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
