import { isAvailableAsync, requestReview } from 'expo-store-review';

export const canAskForReview = (): Promise<boolean> => isAvailableAsync();

/**
 * Has the store ask the user for a review. The store never tells whether it has asked, nor whether
 * the user has written one.
 */
export const askForReview = (): Promise<void> => requestReview();
