/** Empty, since a phone's scroll views snap by themselves. */
export const snapRow = {};
export const snapStop = {};
