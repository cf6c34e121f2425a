/** Pages don't move in the browser: one that is in front has come to rest. */
export const PAGE_RESTS = 'focus';
