import { slot } from './slot';

/**
 * Tells the user that an action has failed. The capsule does so once the app has filled this slot.
 */
export const failureSlot = slot((error: unknown): void => console.warn('[action]', error));
