import { ApiError } from './errors';

/** A proxy that finds something too large would do so again, and every sync would send it in vain. */
const REST_MS = 3_600_000;
const restsUntil = new Map<string, number>();

/** Whether what has this id is not to be sent yet. */
export const isResting = (id: string): boolean => Date.now() < (restsUntil.get(id) ?? 0);

/** To be called with whatever kept it from arriving. */
export function restAfter(id: string, error: unknown): void {
  if (error instanceof ApiError && error.reason === 'stranger') {
    restsUntil.set(id, Date.now() + REST_MS);
  }
}
