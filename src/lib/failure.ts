import { slot } from './slot';

/** Where a failed action is told to the user; the capsule answers once it is there. */
export const failureSlot = slot((error: unknown): void => console.warn('[action]', error));
