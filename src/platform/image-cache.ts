import { Image } from 'expo-image';

/** Fetches images before they are drawn; answers whether all came. */
export const prefetchImages = (urls: string[]): Promise<boolean> =>
  Image.prefetch(urls, { cachePolicy: 'memory-disk' });
