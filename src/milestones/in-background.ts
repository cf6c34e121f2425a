import { ScopeLeft } from '@/lib/scope';

/** Nobody waits for badges: a failure is told to developers only, a change of family to nobody. */
export const inBackground = (work: Promise<unknown>): Promise<void> =>
  work.then(
    () => undefined,
    (error) => {
      if (!(error instanceof ScopeLeft)) console.warn('[milestones]', error);
    },
  );
