/** Browsers say "selected" of tabs and options only; a button is pressed. */
export const asChosen = (is: boolean) => ({ 'aria-pressed': is });
