/** Browsers say "selected" of tabs and options only; a button is pressed. */
export const chosen = (is: boolean) => ({ 'aria-pressed': is });
