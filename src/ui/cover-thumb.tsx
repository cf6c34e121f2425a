import { type ReactNode, use, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';

import { coverUri, thumbVariant } from '@/api/covers';

import { CoverPulse } from './cover-pulse';
import { Image } from './image';
import { ShareReadyContext, useShareImageReady } from './share-ready';
import { Text } from './text';
import { COVER_ASPECT, Font, themedStyles, useColors, wash } from './theme';

interface CoverThumbProps {
  uri: string | null;
  title?: string | null;
  /** The title stands at the top, because something else lies over the foot of the cover. */
  titleOnTop?: boolean;
  width: number;
  radius?: number;
  /** The book is still being identified. */
  pending?: boolean;
  /** The camera's picture of the book, in base64. It is shown for as long as there is no cover. */
  scanShot?: string | null;
}

/**
 * Small images are 240 pixels wide. A card for sharing has three pixels for each point, also where the
 * screen has fewer.
 */
const SHARP_WHEN_SHARED = 80;

/** A book's cover, or its title on a card while there is none. */
export function CoverThumb({
  uri,
  title,
  titleOnTop = false,
  width,
  radius = 10,
  pending = false,
  scanShot,
}: CoverThumbProps) {
  const s = useStyles();
  // Without a connection, the phone may only have the small image, which its pages have shown.
  const [lacksLarge, setLacksLarge] = useState(false);
  const needsLarge = !!use(ShareReadyContext) && width > SHARP_WHEN_SHARED && !lacksLarge;
  const address = coverUri(uri, needsLarge ? 'full' : thumbVariant(width));
  const ready = useShareImageReady(address ?? (scanShot ? 'shot' : null));
  const height = width / COVER_ASPECT;
  const card = [s.card, titleOnTop && s.fromTop, { width, height, borderRadius: radius }];

  if (address) {
    return (
      <View style={card}>
        <CoverImage
          key={address}
          address={address}
          onSettled={(isShown) => {
            ready();
            if (!isShown) setLacksLarge(true);
          }}
        >
          <CoverTitle title={title} width={width} />
        </CoverImage>
      </View>
    );
  }
  if (scanShot) {
    return (
      <Image
        source={{ uri: `data:image/jpeg;base64,${scanShot}` }}
        contentFit="cover"
        cachePolicy="memory"
        onLoad={ready}
        onError={ready}
        style={card}
      />
    );
  }
  return (
    <View style={card}>
      {pending && <StripePattern width={width} height={height} />}
      <CoverTitle title={title} width={width} />
    </View>
  );
}

/**
 * Covers that have been shown already. A list that changes may draw them anew, and then they must
 * not fade in again.
 */
const seen = new Set<string>();

interface CoverImageProps {
  address: string;
  onSettled: (isShown: boolean) => void;
  /** Shown for as long as there is no image. */
  children: ReactNode;
}

function CoverImage({ address, onSettled, children }: CoverImageProps) {
  const [known] = useState(() => seen.has(address));
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>(known ? 'shown' : 'loading');
  const settle = (to: 'shown' | 'failed') => {
    setState(to);
    if (to === 'shown') seen.add(address);
    onSettled(to === 'shown');
  };
  return (
    <>
      {state === 'loading' && <CoverPulse />}
      {state !== 'shown' && children}
      <Image
        source={{ uri: address }}
        // In browsers, only a placeholder can be seen from the first frame on. So a cover that has
        // been shown already is its own placeholder.
        placeholder={known ? { uri: address } : null}
        placeholderContentFit="cover"
        contentFit="cover"
        cachePolicy="memory-disk"
        transition={known ? 0 : 160}
        // Otherwise a browser doesn't load the covers below the fold, and they go on pulsing.
        loading="eager"
        onLoad={() => settle('shown')}
        onError={() => settle('failed')}
        style={StyleSheet.absoluteFill}
      />
    </>
  );
}

function CoverTitle({ title, width }: Pick<CoverThumbProps, 'title' | 'width'>) {
  const s = useStyles();
  if (!title || width <= 44) return null;
  return (
    <Text numberOfLines={3} style={[s.title, width > 60 && s.roomy, width > 80 && s.titleLarge]}>
      {title}
    </Text>
  );
}

const STEP = 12;

function StripePattern({ width, height }: { width: number; height: number }) {
  const c = useColors();
  let lines = '';
  for (let x = -height; x < width + height; x += STEP)
    lines += `M${x} ${height}l${height}-${height}`;
  return (
    <Svg width={width} height={height} style={StyleSheet.absoluteFill}>
      <Path d={lines} stroke={wash(c, 0.06)} strokeWidth={5} />
    </Svg>
  );
}

const useStyles = themedStyles((c) => ({
  card: { overflow: 'hidden', justifyContent: 'flex-end', backgroundColor: c.coverPlaceholder },
  fromTop: { justifyContent: 'flex-start' },
  title: { margin: 4, fontFamily: Font.regular, fontSize: 9, lineHeight: 11, color: c.ink3 },
  titleLarge: { fontSize: 10, lineHeight: 13 },
  roomy: { margin: 8 },
}));
