/** Pages don't move in the browser: one that is in front has come to rest. */
export const PAGE_RESTS = 'focus';

/** Whether a swipe can take the page in front away. */
export const HAS_BACK_SWIPE = false;
