import { localPhotoUri } from '@/lib/location-photo-files';
import { type PhotoSource } from '@/platform/photo-source';

import { currentServerUrl } from './server';
import { currentToken } from './token';

export type { PhotoSource };

/** A picture that the service only shows to signed-in users; null until the token is known. */
export function privatePhotoSource(path: string | null | undefined): PhotoSource | null {
  const server = currentServerUrl();
  const token = currentToken();
  if (!path?.startsWith('/') || !server || !token) return null;
  return { uri: server + path, headers: { Authorization: `Bearer ${token}` } };
}

/** A place's photo: the one taken on this phone, or else the service's. */
export async function locationPhotoSource(
  locationId: string | null,
  path: string | null | undefined,
  variant: 'full' | 'thumb' = 'full',
): Promise<PhotoSource | null> {
  const own = locationId ? await localPhotoUri(locationId) : null;
  if (own) return { uri: own };
  const small = variant === 'thumb' && path?.startsWith('/location_photos/');
  return privatePhotoSource(small ? `${path}?size=thumb` : path);
}

export const avatarSource = (uri: string | null | undefined): PhotoSource | null =>
  uri && /^(file|data|blob):/.test(uri) ? { uri } : privatePhotoSource(uri);
