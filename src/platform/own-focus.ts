/** For a layer over the page: screen readers and keys stay within it. */
export const useOwnFocus = (active: boolean) => ({ accessibilityViewIsModal: active });
