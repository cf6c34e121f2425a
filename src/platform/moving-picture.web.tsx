/*
 * Keeps an animated image and a canvas in one view and shows one of them, depending on `playing`.
 * Once the image has loaded, `draw` loads its address again and paints it on the canvas.
 */
import { Image } from 'expo-image';
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import { type MovingPictureProps } from './moving-picture';

/**
 * Browsers can't stop an animated picture. While it should stand still, a drawing of its first
 * frame is shown instead.
 */
export function MovingPicture({ playing, style, ...props }: MovingPictureProps) {
  const still = useRef<HTMLCanvasElement>(null);

  const draw = async (url: string) => {
    // The browser's own image class; plain `Image` is expo-image's component here.
    const picture = new window.Image();
    picture.src = url;
    await picture.decode();
    // The component may have been unmounted during decoding.
    if (!still.current) return;
    // Setting a canvas's size clears it, so this must come before drawing.
    still.current.width = picture.naturalWidth;
    still.current.height = picture.naturalHeight;
    still.current.getContext('2d')?.drawImage(picture, 0, 0);
  };

  return (
    <View style={style}>
      <Image
        contentFit="contain"
        transition={0}
        loading="eager"
        onLoad={({ source }) => void draw(source.url).catch(() => undefined)}
        style={[StyleSheet.absoluteFill, !playing && { opacity: 0 }]}
        {...props}
      />
      <canvas
        ref={still}
        hidden={playing}
        style={{ width: '100%', height: '100%', objectFit: 'contain' }}
      />
    </View>
  );
}
