/**
 * A browser never offers a review, and asking for one does nothing.
 */
export const canAskForReview = async (): Promise<boolean> => false;
export const askForReview = async (): Promise<void> => {};
