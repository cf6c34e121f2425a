/** The event of the navigation stack that tells that a page has come to rest. */
export const PAGE_RESTS = 'transitionEnd';

/** Whether the user can leave the page in front with a swipe. */
export const HAS_BACK_SWIPE = true;
