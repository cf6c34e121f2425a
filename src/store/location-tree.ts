import { parseRegion, type SpotRegion } from '@/lib/spot-region';

/**
 * A place at home, or a lender. The row of a bookcase also holds its first photo. Further photos
 * hang below the bookcase, and spots below the photo that they are drawn on.
 */
export interface Location {
  id: string;
  name: string;
  kind: string;
  photo_url: string | null;
  created_at: string;
  parent_id: string | null;
  role: string | null;
  region: string | null;
  sort_order: number | null;
  /** The place's own id if this phone has taken its picture, else null. */
  local_photo: string | null;
}

export interface Spot {
  id: string;
  name: string;
  region: SpotRegion;
  /** Counted through the whole bookcase, from 1. */
  ordinal: number;
}

/** Where a place is: on which photo of which bookcase. */
export interface LocationChain {
  leaf: Location;
  shelf: Location;
  photo: Location;
  photoIndex: number;
  photoTotal: number;
  spot: Spot | null;
}

/** How many steps lead up to a bookcase at most: after merges, photos hang below other photos. */
const MOST_MOVES = 5;

/** Finds out which places belong together. `places` come without deleted ones, oldest first. */
export function locationTree(places: Location[]) {
  const byId = new Map(places.map((place) => [place.id, place]));

  /** A photo whose bookcase is gone is a bookcase of its own. */
  function bookcaseOf(photo: Location): Location {
    let top = photo;
    for (let moves = 0; moves < MOST_MOVES && top.role === 'photo'; moves += 1) {
      const parent = byId.get(top.parent_id ?? '');
      if (!parent) break;
      top = parent;
    }
    return top;
  }

  const photosBelow = new Map<string, Location[]>();
  const spotsBelow = new Map<string, Location[]>();
  const add = (to: Map<string, Location[]>, owner: string, place: Location) =>
    to.set(owner, [...(to.get(owner) ?? []), place]);
  for (const place of places) {
    if (place.role === 'spot' && place.parent_id) add(spotsBelow, place.parent_id, place);
    const bookcase = bookcaseOf(place);
    if (bookcase !== place) add(photosBelow, bookcase.id, place);
  }

  const photosOf = (bookcase: Location) =>
    orderPhotos([bookcase, ...(photosBelow.get(bookcase.id) ?? [])]);
  const spotsOn = (photo: Location) => spotsBelow.get(photo.id) ?? [];

  function chainOf(leaf: Location): LocationChain {
    const region = leaf.role === 'spot' ? parseRegion(leaf.region) : null;
    const drawnOn = region ? byId.get(leaf.parent_id ?? '') : undefined;
    const photo = drawnOn ?? leaf;
    const shelf = bookcaseOf(photo);
    const photos = photosOf(shelf);
    const at = photos.findIndex((of) => of.id === photo.id);
    const ordinal = photos.flatMap(spotsOn).findIndex((spot) => spot.id === leaf.id) + 1;
    return {
      leaf,
      shelf,
      photo,
      photoIndex: Math.max(0, at),
      photoTotal: photos.length,
      spot: region && drawnOn ? { id: leaf.id, name: leaf.name, region, ordinal } : null,
    };
  }

  return {
    bookcases: () => places.filter((place) => place.role !== 'spot' && bookcaseOf(place) === place),
    photosOf,
    spotsOn,
    chainOf,
  };
}

/** Photos that were put in order come first, the others as they were taken. */
export function orderPhotos<T extends { sort_order: number | null }>(photos: T[]): T[] {
  const key = (photo: T) => photo.sort_order ?? Infinity;
  return [...photos].sort((a, b) => (key(a) === key(b) ? 0 : key(a) - key(b)));
}
