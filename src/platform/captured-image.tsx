import { Image, type ImageProps } from 'expo-image';

export type CapturedImageProps = Pick<
  ImageProps,
  'source' | 'contentFit' | 'tintColor' | 'style' | 'onLoad' | 'onError' | 'onDisplay'
>;

/** For what stands in a view that is captured as a picture. */
export const CapturedImage = (props: CapturedImageProps) => (
  // A browser would wait for the part of the view that is out of sight.
  <Image accessibilityLabel="" {...props} loading="eager" />
);

/** Whether an image that was loaded into memory may stand there. */
export const capturesLoadedImages: boolean = true;
