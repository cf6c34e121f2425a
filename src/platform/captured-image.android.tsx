import { Image, type ImageSourcePropType } from 'react-native';

import { type CapturedImageProps } from './captured-image';

/**
 * Android can't capture a view with an image of expo-image: that one lies in graphics memory, from
 * where it can only be drawn on the screen. So this draws it with React Native's own image.
 */
export function CapturedImage(props: CapturedImageProps) {
  const { source, contentFit = 'cover', tintColor, style, onLoad, onError, onDisplay } = props;
  const tell = (listener?: unknown) => (listener as (() => void) | undefined)?.();
  return (
    <Image
      source={(typeof source === 'string' ? { uri: source } : source) as ImageSourcePropType}
      resizeMode={contentFit === 'contain' ? 'contain' : 'cover'}
      tintColor={tintColor ?? undefined}
      fadeDuration={0}
      style={style}
      onLoad={() => {
        tell(onLoad);
        tell(onDisplay);
      }}
      onError={() => tell(onError)}
    />
  );
}

export const capturesLoadedImages: boolean = false;
