/*
 * Doings with boxes and their volumes, from scanning and borrowing to moving single volumes. The
 * SQL fragments below narrow the random pick to rows that suit the doing.
 */
import { BOXES, GIFTS } from '../barcodes';
import { type Doings, type Hand } from '../hand';

const SETS = `(SELECT id FROM books WHERE kind = 'set')`;
/**
 * A volume counts if a shelf row puts it into a set or if the catalogue names a set as its parent.
 */
const PARTS = `(SELECT book_id FROM family_books WHERE set_id IN ${SETS}
  UNION SELECT id FROM books WHERE parent_id IN ${SETS})`;

/**
 * With `deleted` = 1 it picks a box that has left the shelf, as having one back needs.
 */
const box = ({ one }: Hand, deleted = 0) =>
  one('family_books', 'book_id', `deleted = ${deleted} AND book_id IN ${SETS}`);
const volume = ({ one }: Hand) =>
  one('family_books', 'book_id', `deleted = 0 AND book_id IN ${PARTS}`);

export const boxes = {
  'scans a box': async ({ app, chance }) => app.resolveScannedIsbn(chance.pick(BOXES)),
  'scans a book of the gift box': async ({ app, chance }) => {
    const guard = app.scopeGuard();
    const { bookId } = await guard(app.resolveScannedIsbn(chance.pick(GIFTS)));
    await guard(app.followSet(bookId));
  },

  'borrows a box': async (hand) => {
    const guard = hand.app.scopeGuard();
    const { id } = await guard(hand.app.ensureLender('Library'));
    await guard(hand.app.setSetLocation(box(hand), id, false));
  },
  'returns a box': async (hand) => hand.app.markAway(box(hand), 'returned'),
  'has a box back': async (hand) => hand.app.restoreFromAway(box(hand, 1)),

  'puts a box elsewhere': async (hand) =>
    hand.app.setSetLocation(box(hand), hand.one('book_locations'), hand.chance.maybe(0.5)),
  'takes a volume out': async (hand) => hand.app.setShelfSetId([volume(hand)], hand.app.SET_NONE),
  'puts a volume into its box': async (hand) => {
    // Picked once and kept, since another call of `box` might pick a different one than the volume
    // belongs to.
    const set = box(hand);
    const members = `SELECT book_id FROM set_members WHERE set_id = '${set}'`;
    const one = hand.one('books', 'id', `parent_id = '${set}' OR id IN (${members})`);
    await hand.app.shelveSetVolumes(set, [one], false);
  },
} satisfies Doings;
