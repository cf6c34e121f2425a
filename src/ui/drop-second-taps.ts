/** Does nothing: on phones, a `SecondTapShield` lies over each sheet or other layer that opens. */
export function dropSecondTaps(): void {}
