const LEAVING_MS = 600;

/**
 * An iPhone hands over the photo while its camera or album still slides away. A sheet that opens
 * meanwhile never appears, and one that closes leaves an invisible window, which takes every tap.
 */
export const pickerLeaves = (): Promise<void> =>
  new Promise((left) => setTimeout(left, LEAVING_MS));
