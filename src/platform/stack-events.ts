/** When a page of the stack has come to rest. */
export const PAGE_RESTS = 'transitionEnd';
