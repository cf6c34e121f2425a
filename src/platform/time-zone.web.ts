/** Browsers hear of a journey themselves. */
export const lookAtTimeZone = (): void => {};
