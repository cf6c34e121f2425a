/** For a button that stays chosen: a screen reader says whether it is. */
export const asChosen = (is: boolean) => ({ 'aria-selected': is });
