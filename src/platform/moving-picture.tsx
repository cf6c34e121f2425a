import { Image, type ImageProps } from 'expo-image';
import { useEffect, useRef } from 'react';

export interface MovingPictureProps extends Pick<ImageProps, 'source' | 'tintColor' | 'style'> {
  /** If false, the animation stands still. */
  playing: boolean;
}

/** An animated picture that fits into its place. */
export function MovingPicture({ playing, ...props }: MovingPictureProps) {
  const image = useRef<Image>(null);
  const follow = () => {
    const change = playing ? image.current?.startAnimating() : image.current?.stopAnimating();
    // This fails as long as the picture hasn't loaded. `onLoad` calls `follow` again.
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
