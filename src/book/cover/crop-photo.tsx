import { type ImageStyle, type StyleProp } from 'react-native';

import { Image } from '@/ui/image';

/** All photos of a book lie under one address: a phone's cache would still show the former one. */
export const CropPhoto = ({ uri, style }: { uri: string; style: StyleProp<ImageStyle> }) => (
  <Image source={{ uri }} cachePolicy="none" contentFit="fill" style={style} />
);
