import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { Image } from '@/ui/image';
import { useShareImageReady } from '@/ui/share-ready';

import { BADGE_ART } from './badge-art';

const RING = 2;
const CENTRED = { alignItems: 'center', justifyContent: 'center' } as const;

interface BadgeImageProps {
  /** The name of the badge's picture. If the app has no such picture, its place stays empty. */
  art: string;
  size: number;
  /** Not earned yet. */
  locked?: boolean;
  /** Draws an outline in this colour, which sets badges that overlap apart. */
  ring?: string | null;
  /** How far below the badge its shadow lies; without a value there is no shadow. */
  drop?: number | null;
  style?: StyleProp<ViewStyle>;
}

export function BadgeImage({ art, size, locked = false, ring, drop, style }: BadgeImageProps) {
  const ready = useShareImageReady(BADGE_ART[art] ? `${art}:${locked ? 'off' : 'on'}` : null);
  const pictures = BADGE_ART[art];
  const square = { width: size, height: size };
  if (!pictures) return <View style={[square, style]} />;

  const picture = locked ? pictures.off : pictures.on;
  const badge = (
    <Image
      source={picture}
      contentFit="contain"
      cachePolicy="memory-disk"
      transition={0}
      onLoad={ready}
      onError={ready}
      style={square}
    />
  );
  if (drop) {
    return (
      <View style={[square, style]}>
        <Silhouette source={picture} color="#000000" style={{ top: drop, opacity: 0.28 }} />
        {badge}
      </View>
    );
  }
  if (ring) {
    const side = size + 2 * RING;
    return (
      <View style={[{ width: side, height: side }, CENTRED, style]}>
        <Silhouette source={pictures.on} color={ring} />
        {badge}
      </View>
    );
  }
  return <View style={style}>{badge}</View>;
}

interface SilhouetteProps {
  source: number;
  color: string;
  style?: { top: number; opacity: number };
}

const Silhouette = ({ source, color, style }: SilhouetteProps) => (
  <Image
    source={source}
    tintColor={color}
    contentFit="contain"
    cachePolicy="memory-disk"
    transition={0}
    style={[StyleSheet.absoluteFill, { width: '100%', height: '100%' }, style]}
  />
);
