/** Browsers drop the second tap wherever it comes down. */
export const SecondTapShield = () => null;
