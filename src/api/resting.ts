import { ApiError } from './errors';

/**
 * How long something rests that a proxy has refused, for example because it is too large. Without
 * the rest, every sync would send it again for nothing.
 */
const REST_MS = 3_600_000;
const restsUntil = new Map<string, number>();

/** Whether the photo or report with this id has to wait before it is sent again. */
export const isResting = (id: string): boolean => Date.now() < (restsUntil.get(id) ?? 0);

/** Lets the photo or report with this id be sent again at once. */
export const endRest = (id: string): void => void restsUntil.delete(id);

/**
 * Call it when a photo or report couldn't be sent. Only one that a proxy or another stranger has
 * refused has to wait.
 */
export function restAfter(id: string, error: unknown): void {
  if (error instanceof ApiError && error.reason === 'stranger') {
    restsUntil.set(id, Date.now() + REST_MS);
  }
}
