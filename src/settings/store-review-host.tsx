/** Will ask for a review in the phone's store, at a happy moment. */
export const StoreReviewHost = () => null;
