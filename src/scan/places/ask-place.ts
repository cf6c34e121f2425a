import { type Href, router } from 'expo-router';

import { setAskLocation } from '@/places/ask-location';
import { chainPath } from '@/places/place-path';
import { type LenderPick } from '@/shelf/lenders/use-lender-picker';
import { getLocation, getLocationChain } from '@/store/book-places';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { showBanner } from '../camera/tell';
import { type Visit } from '../visit/visit';

const ASK_OFF_MS = 3500;

export type PlaceSection = 'loc' | 'lender';

/** The batch is borrowed from this lender. */
export function pickLender(visit: Visit, { id, name }: LenderPick): void {
  visit.put({ place: { id, name, kind: 'lender', thumb: null }, placePrompt: null });
  showBanner(visit, currentStrings().scan.lenderSavedNamed(name));
  void sync();
}

/** The books that follow are the family's own: a chosen lender goes, a place at home stays. */
export function skipPlace(visit: Visit): void {
  const { place } = visit.get();
  visit.put({ place: place?.kind === 'lender' ? null : place, placePrompt: null });
}

export function stopAsking(visit: Visit): void {
  setAskLocation(false).catch(() => undefined);
  visit.put({ placePrompt: null });
  showBanner(visit, currentStrings().scan.locAskOffDone, ASK_OFF_MS);
}

/** Opens the family's places over the camera. The page then asks again where the books go. */
export function managePlaces(visit: Visit, section: PlaceSection): void {
  visit.onReturn = () => void refreshPlace(visit).then(() => visit.put({ placePrompt: section }));
  const params = section === 'lender' ? '?section=lender' : '';
  router.push(`/locations${params}` as Href);
}

/** Updates the batch's place, which may have been renamed or deleted. */
async function refreshPlace(visit: Visit): Promise<void> {
  const { place } = visit.get();
  if (!place) return;
  const location = await getLocation(place.id).catch(() => undefined);
  if (location === undefined) return;
  if (!location) {
    visit.put({ place: null });
    return;
  }
  if (location.kind !== 'home') {
    visit.put({ place: { ...place, name: location.name || place.name } });
    return;
  }
  const chain = await getLocationChain(location).catch(() => null);
  if (!chain) return;
  const name = chainPath(chain, currentStrings());
  visit.put({ place: { ...place, name, shelfId: chain.shelf.id } });
}
