import { PixelRatio } from 'react-native';

import { isCN } from '@/constants/edition';

import { currentCoverServer, currentServerUrl } from './server';

type CoverVariant = 'full' | 'thumb';

const COVERS = '/covers/';
const THUMB_PIXELS = 400;

/** The address of a cover's image; null where there is none to show. */
export function coverUri(
  path: string | null | undefined,
  variant: CoverVariant = 'full',
): string | null {
  if (!path) return null;
  if (/^(data|file|blob):/.test(path)) return path;
  if (/^https?:/.test(path)) return isCN ? null : path;
  const small = variant === 'thumb';
  const name = path.startsWith(COVERS) ? path.slice(COVERS.length) : null;
  const cdn = currentCoverServer();
  if (cdn && name !== null) return `${cdn.base}/${name}${small ? cdn.thumb : ''}`;
  const server = currentServerUrl();
  return server && server + (small && name !== null ? `/thumbs/${name}` : path);
}

/** Which image a cover of this width needs: the small one if it is sharp enough. */
export const thumbVariant = (width: number): CoverVariant =>
  width * PixelRatio.get() <= THUMB_PIXELS ? 'thumb' : 'full';
