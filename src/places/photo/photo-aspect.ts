import { useEffect, useSyncExternalStore } from 'react';

import { signal } from '@/lib/signal';
import { type PhotoSource } from '@/platform/photo-source';
import { type PictureSize } from '@/platform/picture';
import { pictureSize } from '@/platform/picture-size';

const UNKNOWN = 0.75;
/** Differences below this one are nothing but rounding. */
const SAME = 0.001;

/**
 * The width of each photo divided by its height, once it has been measured. When the photo is shown
 * again, it has its size at once.
 */
const aspects = signal<ReadonlyMap<string, number>>(new Map());

export const photoAspect = (photoKey: string): number => aspects.get().get(photoKey) ?? UNKNOWN;

export function learnAspect(photoKey: string, { width, height }: PictureSize): void {
  if (!(width > 0 && height > 0)) return;
  const aspect = width / height;
  const known = aspects.get().get(photoKey);
  if (known !== undefined && Math.abs(known - aspect) <= SAME) return;
  aspects.set(new Map(aspects.get()).set(photoKey, aspect));
}

/** The photo's aspect. While it isn't known, the picture is measured, and 3:4 is assumed. */
export function usePhotoAspect(photoKey: string, picture: PhotoSource | null | undefined): number {
  const uri = picture?.uri;
  const headers = JSON.stringify(picture?.headers);
  useEffect(() => {
    if (!uri || aspects.get().has(photoKey)) return;
    const source = { uri, headers: headers ? JSON.parse(headers) : undefined };
    pictureSize(source).then(
      (size) => learnAspect(photoKey, size),
      () => undefined,
    );
  }, [photoKey, uri, headers]);
  const current = () => photoAspect(photoKey);
  return useSyncExternalStore(aspects.subscribe, current, current);
}
