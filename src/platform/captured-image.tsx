import { Image, type ImageProps } from 'expo-image';

export type CapturedImageProps = Pick<
  ImageProps,
  'source' | 'contentFit' | 'tintColor' | 'style' | 'onLoad' | 'onError' | 'onDisplay'
>;

/** An image within a view that is captured as a picture. */
export const CapturedImage = (props: CapturedImageProps) => (
  // The view may lie partly out of sight, where a browser might put off loading the image.
  <Image accessibilityLabel="" {...props} loading="eager" />
);

/** Whether a captured view may show images that were loaded into memory beforehand. */
export const capturesLoadedImages: boolean = true;
