import { locationPhotoSource } from '@/api/images';
import { useLoad } from '@/lib/use-load';
import { type Location } from '@/store/location-tree';

import { ShelfPhoto, type ShelfPhotoProps } from './shelf-photo';

/** The part of a stored place that says where its photo is. */
type StoredPhoto = Pick<Location, 'id' | 'photo_url' | 'local_photo'>;

interface PlacePhotoProps extends Omit<ShelfPhotoProps, 'photoKey' | 'source' | 'placeholder'> {
  photo: StoredPhoto;
  /** The small picture is enough. */
  small?: boolean;
}

/** Finds the picture, on this phone or at the service, and shows it with its spots. */
export function PlacePhoto({ photo, small = false, ...look }: PlacePhotoProps) {
  const { id, photo_url: path, local_photo: own } = photo;
  const { data: [thumb, full] = [] } = useLoad(
    () => Promise.all([locationPhotoSource(own, path, 'thumb'), locationPhotoSource(own, path)]),
    JSON.stringify([own, path]),
  );
  return (
    <ShelfPhoto
      {...look}
      photoKey={id}
      source={small ? thumb : full}
      placeholder={small ? null : thumb}
    />
  );
}
