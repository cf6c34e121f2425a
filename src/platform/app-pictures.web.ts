import { Asset } from 'expo-asset';

import { prefetchImages } from './image-cache';

/** A browser gets each picture when it is first drawn, or with this. */
export const fetchAppPictures = (pictures: number[]): Promise<unknown> =>
  prefetchImages(pictures.map((picture) => Asset.fromModule(picture).uri));
