import { Image, type ImageSourcePropType } from 'react-native';

import { type CapturedImageProps } from './captured-image';

/**
 * What expo-image loads lies in the graphics memory, from where Android draws it onto the screen
 * alone: capturing such a view fails.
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
