/** Two taps in so short a time are meant for what the first one found there. */
export const SECOND_TAP_MS = 450;
