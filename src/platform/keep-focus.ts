/** For what can be tapped without taking the focus from the text box beside it. */
export const keepFocus = {};
