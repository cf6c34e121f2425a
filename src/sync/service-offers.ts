import { type BuiltinCopy } from '@/api/wire/sync';

import { currentBuiltinCopy, useBuiltinCopy } from './builtin-copy';

/** What not every service can do. A service that can't do something says so in `copy`. */
const offersIn = (copy: BuiltinCopy) => ({
  /** Tells what real books are like. */
  evaluates: copy.evaluation?.enabled !== false,
  /** Reads photographed covers and pages. */
  readsPhotos: copy.photo_reading?.enabled !== false,
  /** Looks up the volumes of a box. */
  findsVolumes: copy.volume_search?.enabled !== false,
});

export const serviceOffers = () => offersIn(currentBuiltinCopy());

export const useServiceOffers = () => offersIn(useBuiltinCopy());
