/** Phones tell of each finger in its turn. */
export function dropLateMoves(): void {}
export function dropStrayTaps(): void {}
export function keepPictures(): void {}
