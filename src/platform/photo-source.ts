/** What an image view loads. */
export interface PhotoSource {
  uri: string;
  headers?: Record<string, string>;
}

/**
 * What to hand to an image view: undefined while the picture loads, null if there is none or it
 * can't be loaded.
 */
export const usePhoto = (source: PhotoSource | null): PhotoSource | null | undefined => source;
