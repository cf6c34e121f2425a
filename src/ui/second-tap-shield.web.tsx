/** Not needed in browsers: `dropSecondTaps` drops the second tap there, wherever it comes down. */
export const SecondTapShield = () => null;
