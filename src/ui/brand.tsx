import { Image as ScreenImage, type ImageRef } from 'expo-image';
import { use } from 'react';
import { type ImageStyle, type StyleProp } from 'react-native';

import { isCN } from '@/constants/edition';
import { signal, useSignal } from '@/lib/signal';
import { capturesLoadedImages } from '@/platform/captured-image';
import { buildNumber } from '@/platform/device';

import cnLogo from '../../assets/images/cn/logo-tile.png';
import cnShareTile from '../../assets/images/cn/share-logo-tile.png';
import cnSplash from '../../assets/images/cn/splash-icon.png';
import globalLogo from '../../assets/images/login-logo-tile.png';
import globalShareTile from '../../assets/images/share-logo-tile.png';
import globalSplash from '../../assets/images/splash-icon.png';

import { Image } from './image';
import { ShareReadyContext, useShareImageReady } from './share-ready';

/**
 * Larger than any image, so that none is scaled down. The build number gives every release a size
 * of its own, so that no picture comes from the cache of an older release.
 */
const MAX_SIZE = 4096 + buildNumber;

export const loadBundledImage = (source: number): Promise<ImageRef> =>
  ScreenImage.loadAsync(source, { maxWidth: MAX_SIZE, maxHeight: MAX_SIZE });

/** An image of the brand. Once it has been loaded, it is drawn from memory. */
function brandImage(source: number) {
  const loaded = signal<ImageRef | null>(null);

  function BrandImage({ style, onDisplay }: BrandImageProps) {
    const kept = useSignal(loaded);
    const mayUseKept = use(ShareReadyContext) === null || capturesLoadedImages;
    const loadedImage = mayUseKept ? kept : null;
    const ready = useShareImageReady(loadedImage ? null : 'brand');
    const settle = () => {
      ready();
      onDisplay?.();
    };
    return (
      <Image
        source={loadedImage ?? source}
        style={style}
        contentFit="contain"
        cachePolicy="memory-disk"
        transition={0}
        accessibilityElementsHidden
        onDisplay={settle}
        onError={settle}
      />
    );
  }
  const load = () => loadBundledImage(source).then(loaded.set, () => undefined);
  return { BrandImage, load };
}

interface BrandImageProps {
  style?: StyleProp<ImageStyle>;
  /** Called once the image is shown, or has failed to load. */
  onDisplay?: () => void;
}

const logo = brandImage(isCN ? cnLogo : globalLogo);
const splash = brandImage(isCN ? cnSplash : globalSplash);

const shareTile = brandImage(isCN ? cnShareTile : globalShareTile);

export const BrandLogo = logo.BrandImage;
export const SplashImage = splash.BrandImage;
/** On every card for sharing. */
export const ShareTile = shareTile.BrandImage;

let loading: Promise<unknown> | undefined;
let loadingTile: Promise<unknown> | undefined;

export const preloadBrandLogo = (): Promise<unknown> =>
  (loading ??= Promise.all([logo.load(), splash.load()]));

export const preloadShareBrand = (): Promise<unknown> => (loadingTile ??= shareTile.load());
