/** Cuts off what reaches beyond a view. */
export const clipped = { overflow: 'hidden' } as const;
