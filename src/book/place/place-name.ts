/*
 * Names a place by the path of its chain, else by its own name; a missing or empty name gives the
 * unnamed label.
 */
import { chainPath } from '@/places/place-path';
import { type LocationChain } from '@/store/location-tree';
import { type UiStrings } from '@/strings';

export const placeName = (
  chain: LocationChain | null,
  name: string | null | undefined,
  t: UiStrings,
): string => (chain ? chainPath(chain, t) : name || t.locationUnnamed);
