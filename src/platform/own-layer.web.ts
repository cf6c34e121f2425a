/** A browser keeps the picture of what moves often, instead of painting it anew for each motion. */
export const ownLayer = { willChange: 'transform' } as object;
