/** For a button that stays chosen: a screen reader says whether it is. */
export const chosen = (is: boolean) => ({ 'aria-selected': is });
