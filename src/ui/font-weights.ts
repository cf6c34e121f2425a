/** Changes nothing: phones take the weight from the font itself. */
export const withWeights = <T>(styles: T): T => styles;
