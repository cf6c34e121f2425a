import { ScopeLeft } from './scope';

/** Ends with the work, and never fails: developers hear of a failure, nobody of a change of family. */
export const quietly = (area: string, work: Promise<unknown>): Promise<void> =>
  work.then(
    () => undefined,
    (error) => {
      if (!(error instanceof ScopeLeft)) console.warn(`[${area}]`, error);
    },
  );

/** For work that nobody waits for, and whose failure changes nothing for the user. */
export const inBackground = (area: string, work: Promise<unknown>): void =>
  void quietly(area, work);
