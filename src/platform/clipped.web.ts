/** A browser scrolls what is only hidden, to whatever gets the focus out there. */
export const clipped = { overflow: 'clip' as 'hidden' } as const;
