/** Phones press what has the focus by themselves. */
export function pressWithSpace(): void {}
