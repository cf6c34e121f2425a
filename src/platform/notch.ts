/** How much of the window's left or right edge a notch covers. Phones keep the app upright. */
export const useNotch = (): number => 0;
