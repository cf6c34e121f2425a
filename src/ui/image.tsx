import { Image as ScreenImage, type ImageProps } from 'expo-image';
import { use, useState } from 'react';

import { CapturedImage } from '@/platform/captured-image';
import { backOnline } from '@/platform/network';

import { ShareReadyContext } from './share-ready';

/**
 * An image, which may also stand in a card for sharing. If it fails to load, it tries again when
 * the network is back.
 */
export function Image(props: Omit<ImageProps, 'ref'>) {
  const isCaptured = !!use(ShareReadyContext);
  const [tries, setTries] = useState(0);
  const onError: ImageProps['onError'] = (event) => {
    props.onError?.(event);
    void backOnline().then(() => setTries(tries + 1));
  };
  return isCaptured ? (
    <CapturedImage key={tries} {...props} onError={onError} />
  ) : (
    // Without this empty label, screen readers in a browser read out the image's address.
    <ScreenImage key={tries} accessibilityLabel="" {...props} onError={onError} />
  );
}
