/**
 * Tells the browser that this view moves often. It then keeps a picture of the view instead of
 * painting it again for each motion.
 */
export const ownLayer = { willChange: 'transform' } as object;
