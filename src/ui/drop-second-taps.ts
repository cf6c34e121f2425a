/** Does nothing: on phones, a `SecondTapShield` lies over whatever opens. */
export function dropSecondTaps(): void {}
