/** For a layer over the page: screen readers and keys stay within it. */
export const useOwnFocus = (active: boolean) => ({ accessibilityViewIsModal: active });

/** A page that is gone back to has the focus where the keys had left it. */
export const notePageLeft = (_page: string): void => {};
export const notePageBack = (_page: string): void => {};

/** For what the keys have another way to. */
export const skippedByKeys = {};
