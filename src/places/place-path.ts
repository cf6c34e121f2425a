import { type Bookcase } from '@/store/locations';
import { type LocationChain, type Spot } from '@/store/location-tree';
import { type UiStrings } from '@/strings';

const SEPARATOR = ' › ';

type Words = Pick<UiStrings, 'locationUnnamed' | 'shelfSpots'>;

/** A spot without a name is called by its number. */
export const spotLabel = (spot: Pick<Spot, 'name' | 'ordinal'>, strings: Words): string =>
  spot.name || strings.shelfSpots.spotN(spot.ordinal);

interface Place {
  name: string;
  photoIndex: number;
  photoTotal: number;
  spot: Pick<Spot, 'name' | 'ordinal'> | null;
}

/**
 * The bookcase's name, then the spot's. Without a spot, the photo's number follows, except for the
 * first photo.
 */
function pathOf({ name, photoIndex, photoTotal, spot }: Place, strings: Words): string[] {
  const bookcase = name || strings.locationUnnamed;
  if (spot) return [bookcase, spotLabel(spot, strings)];
  if (photoTotal < 2 || photoIndex < 1) return [bookcase];
  return [bookcase, strings.shelfSpots.photoOf(photoIndex + 1, photoTotal)];
}

export const spotPath = (
  { name, photos }: Pick<Bookcase, 'name' | 'photos'>,
  photoIndex: number,
  spot: Pick<Spot, 'name' | 'ordinal'> | null,
  strings: Words,
): string => pathOf({ name, photoIndex, photoTotal: photos.length, spot }, strings).join(SEPARATOR);

const pathOfChain = (chain: LocationChain, strings: Words): string[] =>
  chain.shelf.kind === 'lender'
    ? [chain.shelf.name || strings.locationUnnamed]
    : pathOf({ ...chain, name: chain.shelf.name }, strings);

/** Where a book stands, as the family calls it. */
export const chainPath = (chain: LocationChain, strings: Words): string =>
  pathOfChain(chain, strings).join(SEPARATOR);

/** The last part of `chainPath`, for where there is little room: the spot without its bookcase. */
export const chainEnd = (chain: LocationChain, strings: Words): string =>
  pathOfChain(chain, strings).at(-1)!;
