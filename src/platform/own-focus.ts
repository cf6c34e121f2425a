/** For a layer over the page: screen readers and keys stay within it. */
export const useOwnFocus = (active: boolean) => ({ accessibilityViewIsModal: active });

/**
 * These do nothing. In browsers, they bring the keyboard's focus back to its old place when the
 * user returns to a page.
 */
export const notePageLeft = (_page: string): void => {};
export const notePageBack = (_page: string): void => {};

/** For buttons that the tab key skips, since the keyboard has another way to do the same. */
export const skippedByKeys = {};
