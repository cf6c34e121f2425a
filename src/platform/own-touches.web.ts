/** Otherwise a browser scrolls and zooms the page under the fingers. */
export const ownTouches = { touchAction: 'none' } as object;
