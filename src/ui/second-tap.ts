/** If a second tap follows within this time, it was meant for what the first one has hit. */
export const SECOND_TAP_MS = 450;
