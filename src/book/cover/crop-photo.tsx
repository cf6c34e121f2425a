import { type ImageStyle, type StyleProp } from 'react-native';

import { Image } from '@/ui/image';

/**
 * Draws a photo past the cache. The saved photo of a book always has the same address, so the cache
 * would still show the former one.
 */
export const CropPhoto = ({ uri, style }: { uri: string; style: StyleProp<ImageStyle> }) => (
  <Image source={{ uri }} cachePolicy="none" contentFit="fill" style={style} />
);
