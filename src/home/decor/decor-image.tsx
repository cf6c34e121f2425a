/*
 * Draws a decor layer in a box that has already been worked out, choosing source, opacity and tint
 * by the current theme. It is hidden from screen readers.
 */
import { View } from 'react-native';

import { MovingPicture } from '@/platform/moving-picture';
import { Image } from '@/ui/image';
import { useAppScheme, useColors } from '@/ui/theme';

import { type DecorLayer, layerOpacity, layerSource } from './decor';
import { type DecorBox } from './place';

interface DecorImageProps {
  layer: DecorLayer;
  box: DecorBox;
  /**
   * Reaches animated layers only; a still image ignores it.
   */
  playing: boolean;
}

const fill = { width: '100%', height: '100%' } as const;

/** One picture of a decor, as large as its box lets it be. */
export function DecorImage({ layer, box, playing }: DecorImageProps) {
  const dark = useAppScheme() === 'dark';
  const colors = useColors();
  // Without a `tint`, `tintColor` is undefined and the picture keeps its own colours.
  const picture = {
    source: layerSource(layer, dark),
    tintColor: layer.tint && colors[layer.tint],
    style: fill,
  };
  return (
    <View aria-hidden style={[{ position: 'absolute', opacity: layerOpacity(layer, dark) }, box]}>
      {layer.animated ? (
        <MovingPicture playing={playing} {...picture} />
      ) : (
        <Image contentFit="contain" transition={0} loading="eager" {...picture} />
      )}
    </View>
  );
}
