import { useEffect } from 'react';

const seen = new Set<string>();

/** Marks when each step of the start is done, for `npm run bench` and the tools of browsers. */
export function useStartSteps(done: Record<string, boolean>): void {
  useEffect(() => {
    for (const [step, isDone] of Object.entries(done)) {
      if (!isDone || seen.has(step)) continue;
      seen.add(step);
      performance.mark(`start: ${step}`);
    }
  });
}
