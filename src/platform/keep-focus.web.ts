/** Otherwise a browser moves the focus to the pressed button as soon as the mouse is down. */
export const keepFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() };
