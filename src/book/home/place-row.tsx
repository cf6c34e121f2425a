/*
 * Builds the one row that tells where a book is. The cases are tried in order: a loan comes first,
 * then a set whose volumes stand in several places, then a single place or the prompt to choose
 * one. All three use the same key, so the row keeps its identity when the book moves from one case
 * to another. Changes go through run with an action from the place or shelve modules, and they
 * need the inventory permission.
 */
import { type ReactElement } from 'react';

import { PlacePhoto } from '@/places/photo/place-photo';
import { type Location } from '@/store/location-tree';
import { IconMapPin } from '@/ui/icons';

import { type BookPage } from '../page/book-page';
import { choosePlace } from '../place/place-actions';
import { placeName } from '../place/place-name';
import { askAboutLoan, returnBook } from '../shelve/away-actions';
import { HomeRow } from './home-row';
import { RowIcon } from './row-icon';

const THUMB = 36;

const pin = (lit: boolean) => <RowIcon of={IconMapPin} lit={lit} />;

/**
 * Without the inventory permission this row is purely informative: the button, the chevron and the
 * press handler all go together.
 */
function loanRow(page: BookPage, lender: Location): ReactElement {
  const { access, run, t } = page;
  const mayChange = access.perms.inventory;
  return (
    <HomeRow
      key="loc"
      icon={pin(true)}
      label={t.borrowedFrom}
      value={lender.name || t.locationUnnamed}
      valueMore={t.borrowedPending}
      action={mayChange ? t.returnNow : null}
      onAction={() => run(returnBook)}
      chevron={mayChange}
      onPress={mayChange ? () => run(askAboutLoan) : undefined}
    />
  );
}

/** Where the book stands, whom it is borrowed from, or that its place isn't noted yet. */
export function placeRow(page: BookPage): ReactElement | null {
  const { book, onShelf, location, locationChain, locationSplit, access, sheets, run, t } = page;
  const mayChange = access.perms.inventory;
  // A lender counts while the book is on the shelf. Off the shelf, the lender falls through and is
  // shown like an ordinary place.
  if (location?.kind === 'lender' && onShelf) return loanRow(page, location);
  if (locationSplit && onShelf) {
    const { splitLabel, splitUnset, splitPart, splitJoin } = t.locScope;
    // The part whose name is null holds the volumes without a place. With 3 volumes in one room, 2
    // in another and 1 unplaced, the value lists three parts, while the label counts the two noted
    // places.
    const places = locationSplit.map(({ name, chain, count }) =>
      name === null ? splitUnset(count) : splitPart(placeName(chain, name, t), count),
    );
    const noted = locationSplit.filter(({ name }) => name !== null).length;
    return (
      <HomeRow
        key="loc"
        icon={pin(true)}
        label={`${t.locationTitle} · ${splitLabel(noted)}`}
        value={places.join(splitJoin)}
        action={mayChange ? t.bookHome.locationUpdate : null}
        onAction={() => run(choosePlace)}
        onPress={() => sheets.open('volumes')}
        flash={page.placeFlash}
      />
    );
  }
  // Without a location the row is merely an invitation to choose one, so it needs a book on the
  // shelf and a user who may change it. That is why the press handler below can go straight to
  // choosePlace when there is no location.
  if (!location && !(onShelf && mayChange)) return null;
  // The photo found along the chain takes precedence over the location's own.
  const photo = locationChain?.photo ?? location;
  const own = book.kind === 'volume' && location;
  // Parts that don't apply are falsy and get filtered out before joining, so no stray separator is
  // left behind.
  const label = [
    t.locationTitle,
    own && (page.locationInherited ? t.locationFollowSet : t.locationOwnVolume),
    page.othersHere > 0 && t.locationOthers(page.othersHere),
  ];
  return (
    <HomeRow
      key="loc"
      icon={
        photo?.photo_url || photo?.local_photo ? (
          <PlacePhoto
            photo={photo}
            small
            mode="thumb"
            width={THUMB}
            cover={{ w: THUMB, h: THUMB }}
          />
        ) : (
          pin(!!location)
        )
      }
      label={label.filter(Boolean).join(' · ')}
      value={location ? placeName(locationChain, location.name, t) : t.bookHome.locationEmpty}
      dim={!location}
      action={mayChange ? (location ? t.bookHome.locationUpdate : t.locationTake) : null}
      onAction={() => run(choosePlace)}
      onPress={location ? () => sheets.open('place') : () => run(choosePlace)}
      flash={page.placeFlash}
    />
  );
}
