/** Wheels and trackpads scroll without a drag that could be followed: the browser snaps. */
export const snapRow = { scrollSnapType: 'x mandatory' } as object;
export const snapStop = { scrollSnapAlign: 'center', scrollSnapStop: 'always' } as object;
