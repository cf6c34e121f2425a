import { ScopeLeft } from './scope';

/**
 * Waits for the work, and never fails itself. An error only goes to the console; if the work has
 * stopped because the phone has changed to another family, not even that.
 */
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
