/** Does nothing: browsers notice a new time zone themselves. */
export const lookAtTimeZone = (): void => {};
