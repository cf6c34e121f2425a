/*
 * Creates, renames, joins and removes shelves, their photos and the spots marked on them. All of
 * these are rows of `book_locations`, told apart by `role`, so the helpers narrow the pick by
 * role, while renaming or giving up a place takes a row of any role.
 */
import { type Doings, type Hand } from '../hand';

/**
 * New shelves and added photos all send this same picture.
 */
const PHOTO =
  '/9j/2wBDAP//////////////////////////////////////////////////////////////////////////////////////wgALCAABAAEBAREA/8QAFAABAAAAAAAAAAAAAAAAAAAAAP/aAAgBAQAAAAB//8QAFBABAAAAAAAAAAAAAAAAAAAAAP/aAAgBAQABPwB//9k=';

/**
 * `role` is the inside of an SQL list, so callers bring the quotes themselves and may name several
 * roles.
 */
const placeOf = ({ one }: Hand, role: string) =>
  one('book_locations', 'id', `deleted = 0 AND role IN (${role})`);
const bookcase = (hand: Hand) => placeOf(hand, `'shelf'`);
const photo = (hand: Hand) => placeOf(hand, `'shelf', 'photo'`);
const spot = (hand: Hand) => placeOf(hand, `'spot'`);
/**
 * A draw of 0.8 gives x = 0.4, so the region ends at 0.6 of the width.
 */
const region = ({ chance }: Hand) => ({
  x: chance.next() / 2,
  y: chance.next() / 2,
  w: 0.2,
  h: 0.1,
});

/**
 * Merging picks twice, so both picks may be the same shelf.
 */
export const places = {
  'names a shelf': async ({ app, news }) => app.places.createLocation(news(), PHOTO),
  'renames a place': async ({ app, one, news }) =>
    app.places.renameLocation(one('book_locations'), news()),
  'gives up a place': async ({ app, one }) => app.places.deleteLocation(one('book_locations')),
  'puts a book elsewhere': async ({ app, book, one }) =>
    app.setBookLocation(book(), one('book_locations')),

  'photographs more of a shelf': async (hand) =>
    hand.app.places.addShelfPhoto(bookcase(hand), PHOTO),
  'puts a photo first': async (hand) =>
    hand.app.places.reorderShelfPhotos(bookcase(hand), [photo(hand)]),
  'makes one shelf of two': async (hand) =>
    hand.app.places.mergeShelfInto(bookcase(hand), bookcase(hand)),

  'marks a spot': async (hand) =>
    hand.app.places.createSpot(photo(hand), region(hand), hand.news()),
  'moves a spot': async (hand) => hand.app.places.updateSpotRegion(spot(hand), region(hand)),
  'gives up a spot': async (hand) => hand.app.places.deleteLocation(spot(hand)),
} satisfies Doings;
