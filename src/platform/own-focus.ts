/** For a layer over the page: screen readers and keys stay within it. */
export const useOwnFocus = (active: boolean) => ({ accessibilityViewIsModal: active });

/** For what the keys have another way to. */
export const skippedByKeys = {};
