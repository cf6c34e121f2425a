/** For buttons that must not take the focus from a text box. Only browsers need it. */
export const keepFocus = {};
