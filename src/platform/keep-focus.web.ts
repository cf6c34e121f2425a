/** A browser moves the focus to whatever is pressed, before the press counts. */
export const keepFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() };
