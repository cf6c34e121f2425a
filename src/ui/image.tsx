import { Image as ScreenImage, type ImageProps } from 'expo-image';
import { use } from 'react';

import { CapturedImage } from '@/platform/captured-image';

import { ShareReadyContext } from './share-ready';

/** An image that may also stand in a card for sharing. */
export const Image = (props: Omit<ImageProps, 'ref'>) =>
  use(ShareReadyContext) ? (
    <CapturedImage {...props} />
  ) : (
    // Without an empty one, screen readers in a browser read out the image's address.
    <ScreenImage accessibilityLabel="" {...props} />
  );
