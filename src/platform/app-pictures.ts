/** Phones have the app's own pictures from the start. */
export const fetchAppPictures = async (_pictures: number[]): Promise<unknown> => undefined;
