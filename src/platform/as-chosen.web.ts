/** In browsers only tabs and options can be "selected"; a button is "pressed" instead. */
export const asChosen = (is: boolean) => ({ 'aria-pressed': is });
