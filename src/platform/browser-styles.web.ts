/**
 * For things that the user holds with a finger. Otherwise browsers select the text under a resting
 * finger, or offer to save the picture.
 */
export const heldTouch = { userSelect: 'none', WebkitTouchCallout: 'none' } as object;

/**
 * For a view where a tap opens a text field. After each tap, browsers also send the events of a
 * mouse click, which would take the focus from that field.
 */
export const touchesOnly = {
  onTouchEnd: (event: TouchEvent) => event.cancelable && event.preventDefault(),
} as object;

/**
 * For a view that takes every touch itself. Otherwise a browser scrolls and zooms the page under the
 * fingers.
 */
export const ownTouches = { touchAction: 'none' } as object;

/** Otherwise a pressed button takes the focus from the text box as soon as the mouse is down. */
export const keepFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() };

/** On a dark page, a browser in light colours would put a white ring around a field with the focus. */
export const darkField = { colorScheme: 'dark' } as object;

/** A text box of several lines grows with its text, in browsers that know how. */
export const growing = { fieldSizing: 'content' } as object;

/**
 * The contrast themes of Windows take the colours away that set a view off from the page below it. But
 * they give every border a colour that can be seen.
 */
export const contrastEdge = { borderWidth: 1, borderColor: 'transparent' } as object;

/**
 * Tells the browser that this view moves often. It then keeps a picture of the view instead of
 * painting it again for each motion.
 */
export const ownLayer = { willChange: 'transform' } as object;

/**
 * The browser itself snaps the row's pages into place: a mouse wheel or trackpad scrolls without a
 * drag whose end the app could notice.
 */
export const snapRow = { scrollSnapType: 'x mandatory' } as object;
export const snapStop = { scrollSnapAlign: 'center', scrollSnapStop: 'always' } as object;

/**
 * With `hidden`, a browser still scrolls to an element beyond the edge that gets the focus. Older
 * iPads know nothing better.
 */
const overflow = CSS.supports('overflow', 'clip') ? ('clip' as 'hidden') : 'hidden';
export const clipped = { overflow } as const;
