/** Lets a screen reader say whether a button is the chosen one among several. */
export const asChosen = (is: boolean) => ({ 'aria-selected': is });
