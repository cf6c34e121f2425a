/**
 * With `hidden`, a browser still scrolls to an element beyond the edge that gets the focus. Older
 * iPads know nothing better.
 */
const overflow = CSS.supports('overflow', 'clip') ? ('clip' as 'hidden') : 'hidden';

export const clipped = { overflow } as const;
