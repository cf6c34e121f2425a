/** In a browser pages don't move, so a page has come to rest as soon as it has the focus. */
export const PAGE_RESTS = 'focus';

/** Whether the user can leave the page in front with a swipe. */
export const HAS_BACK_SWIPE = false;
