import { isAvailableAsync, requestReview } from 'expo-store-review';

export const canAskForReview = (): Promise<boolean> => isAvailableAsync();

/** Whether the store shows anything, and what comes of it, is never told. */
export const askForReview = (): Promise<void> => requestReview();
