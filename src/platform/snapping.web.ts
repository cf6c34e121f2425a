/**
 * The browser itself does the snapping: a mouse wheel or trackpad scrolls without a drag whose end
 * the app could notice.
 */
export const snapRow = { scrollSnapType: 'x mandatory' } as object;
export const snapStop = { scrollSnapAlign: 'center', scrollSnapStop: 'always' } as object;
