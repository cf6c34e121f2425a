import { Image, type ImageProps } from 'expo-image';
import { useEffect, useRef } from 'react';

export interface MovingPictureProps extends Pick<ImageProps, 'source' | 'tintColor' | 'style'> {
  /** Else it shows one picture of its animation. */
  playing: boolean;
}

/** An animated picture that fits into its place. */
export function MovingPicture({ playing, ...props }: MovingPictureProps) {
  const image = useRef<Image>(null);
  const follow = () => {
    const change = playing ? image.current?.startAnimating() : image.current?.stopAnimating();
    // Before it has loaded there is nothing to start: it is told again then.
    change?.catch(() => undefined);
  };
  useEffect(follow, [playing]);
  return (
    <Image
      ref={image}
      contentFit="contain"
      transition={0}
      autoplay={playing}
      onLoad={follow}
      {...props}
    />
  );
}
