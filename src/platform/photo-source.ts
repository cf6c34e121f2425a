/** What an image view loads. */
export interface PhotoSource {
  uri: string;
  headers?: Record<string, string>;
}

/** What to hand to an image view: null for a picture that cannot be had, undefined until it is. */
export const usePhoto = (source: PhotoSource | null): PhotoSource | null | undefined => source;
