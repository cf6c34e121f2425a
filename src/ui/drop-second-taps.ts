/** Phones lay a shield over what opens. */
export function dropSecondTaps(): void {}
