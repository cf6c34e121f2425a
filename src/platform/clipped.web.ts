/**
 * With `hidden`, a browser would still scroll to an element beyond the edge that gets the focus.
 */
export const clipped = { overflow: 'clip' as 'hidden' } as const;
