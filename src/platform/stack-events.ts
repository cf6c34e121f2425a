/** When a page of the stack has come to rest. */
export const PAGE_RESTS = 'transitionEnd';

/** Whether a swipe can take the page in front away. */
export const HAS_BACK_SWIPE = true;
