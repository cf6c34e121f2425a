import { Image as ScreenImage, type ImageProps } from 'expo-image';
import { use } from 'react';

import { CapturedImage } from '@/platform/captured-image';

import { ShareReadyContext } from './share-ready';

/** An image that may also stand in a card for sharing. */
export const Image = (props: Omit<ImageProps, 'ref'>) =>
  use(ShareReadyContext) ? <CapturedImage {...props} /> : <ScreenImage {...props} />;
