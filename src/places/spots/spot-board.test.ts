/*
 * Tests the spot board against the local database, with the store's own functions underneath.
 * `openBoard` opens a board on the first bookcase and logs its callbacks, `stored` reads what the
 * database holds, and `drawn` reads what the board shows. Comparing the two covers changes that
 * show before they are written, and writes that fail.
 */
import { getDb, resetLocalData } from '@/store/db';
import { addShelfPhoto, createLocation, createSpot, listShelves } from '@/store/locations';
import { strings } from '@/strings';

import { canDeletePicture, selectedSpot, spotBoard } from './spot-board';
import { insert, insertBooks } from '../../../tests/support/rows';

/**
 * The two regions differ in x, which is how `stored` and `drawn` tell the spots apart.
 */
const BOX = { x: 0.1, y: 0.1, w: 0.2, h: 0.2 };
const WIDE = { x: 0, y: 0.5, w: 0.5, h: 0.2 };

// Each test starts without bookcases, so `listShelves` finds just the one it creates.
beforeEach(() => resetLocalData());

/**
 * A bookcase must exist before this is called, since its id is read straight away.
 */
async function openBoard({ spotId = null as string | null, photoId = null as string | null } = {}) {
  const [bookcase] = await listShelves();
  // Both callbacks write to one list, so a test can check that no failure came between the
  // changes.
  const told: string[] = [];
  const board = spotBoard(() => ({
    shelfId: bookcase!.id,
    photoId,
    spotId,
    canEdit: true,
    onChanged: () => told.push('changed'),
    onFail: (error) => told.push(String(error)),
  }));
  await board.open();
  // Gives one list per photo, with a name and an x for each spot.
  const stored = async () => {
    const [now] = await listShelves();
    return now!.photos.map(({ spots }) => spots.map(({ name, region }) => [name, region.x]));
  };
  const drawn = () =>
    board.state
      .get()
      .bookcase!.photos.map(({ spots }) => spots.map(({ name, region }) => [name, region.x]));
  // Spreading works because the board's methods are closures that don't use `this`; the tests take
  // them apart for the same reason.
  return { ...board, told, stored, drawn };
}

/**
 * `move` returns no promise to wait for, so this leaves 30 ms for its write and the load after it.
 */
const ends = () => new Promise((resolve) => setTimeout(resolve, 30));

/**
 * The spot is on the second photo, page 1, so a board that stayed on page 0 would be noticed. The
 * first photo shares its id with the bookcase.
 */
async function hall() {
  const id = await createLocation('Hall', 'QUJD');
  const second = await addShelfPhoto(id, 'QUJD');
  return { id, second, spot: await createSpot(second, BOX, 'top') };
}

test('a typed name is kept whatever the finger does next', async () => {
  await createLocation('Hall', 'QUJD');
  const { create, type, tap, move, saveName, pick, state, stored, told } = await openBoard();
  create(BOX);
  expect(state.get()).toMatchObject({ naming: true, lastSize: { w: 0.2, h: 0.2 } });
  type(' left ');
  // Creating the next spot first saves the name typed for the one before, trimmed to "left".
  create(WIDE);
  const wide = state.get().selectedId!;
  type('low');
  // A tap on the selected spot clears the selection, and still saves "low".
  tap(wide);
  expect(state.get()).toMatchObject({ naming: false, selectedId: null });
  move(wide, { ...WIDE, x: 0.3 });
  tap(wide);
  type('lowest');
  // `pick` saves "lowest" before it builds the label, so no `saveName` is needed first.
  expect(await pick(false, strings('en'))).toMatchObject({ id: wide, label: 'Hall › lowest' });
  // Blank text counts as a typed name and is trimmed to an empty one, unlike null, which leaves
  // the name alone.
  type('  ');
  await saveName();
  expect(await stored()).toEqual([
    [
      ['left', 0.1],
      ['', 0.3],
    ],
  ]);
  // The set ignores how many writes there were; a single failure would add a second entry.
  expect(new Set(told)).toEqual(new Set(['changed']));
});

test('it opens on the spot, else on the photo, that is asked for', async () => {
  const { id, second, spot } = await hall();
  // The two requests disagree, as `id` is the photo on page 0; the spot wins.
  expect((await openBoard({ spotId: spot, photoId: id })).state.get()).toMatchObject({
    page: 1,
    selectedId: spot,
    lastSize: { w: 0.2, h: 0.2 },
  });
  const gone = await openBoard({ spotId: 'gone', photoId: second });
  expect(gone.state.get()).toMatchObject({ page: 1, selectedId: null });
  expect(canDeletePicture(gone.state.get())).toBe(true);
  // The whole bookcase is stood for by its first photo, although page 1 is shown.
  expect(await gone.pick(true, strings('en'))).toMatchObject({
    id,
    photoKey: id,
    label: 'Hall',
    region: null,
  });
});

test('what could not be stored is told, and shows where it really is', async () => {
  const { spot } = await hall();
  const { move, pick, create, state, told, drawn } = await openBoard({ spotId: spot });
  const db = await getDb();
  // The triggers make writes fail while reads still work, so the board can load the true state
  // afterwards.
  await db.run(
    `CREATE TRIGGER no BEFORE UPDATE OF region ON book_locations BEGIN SELECT RAISE(ABORT, 'full'); END`,
  );
  await db.run(
    `CREATE TRIGGER none BEFORE INSERT ON book_locations BEGIN SELECT RAISE(ABORT, 'full'); END`,
  );
  move(spot, WIDE);
  // The move shows before its write has failed; after the load, x is back at 0.1.
  expect(drawn()[1]).toEqual([['top', 0]]);
  await ends();
  expect(drawn()[1]).toEqual([['top', 0.1]]);
  create(WIDE);
  expect(selectedSpot(state.get())).toBeDefined();
  // `pick` waits for the failed insert and the load that follows. The new spot is gone by then, so
  // there is nothing to pick.
  expect(await pick(false, strings('en'))).toBe(null);
  expect(told).toEqual([expect.stringContaining('full'), expect.stringContaining('full')]);
  await db.run(`DROP TRIGGER no`);
  await db.run(`DROP TRIGGER none`);
});

test('books of a spot that is deleted stay on its photo', async () => {
  const { second, spot } = await hall();
  await insertBooks({ id: 'b' });
  await insert('family_books', { id: 'f', book_id: 'b', location_id: spot });
  const { deleteSpot, deletePicture, state } = await openBoard({ spotId: spot });
  expect(selectedSpot(state.get())!.count).toBe(1);
  await deleteSpot(spot);
  // The book now counts for the photo itself. Deleting that photo passes it on to the remaining
  // one, so the bookcase's count stays 1 throughout.
  expect(state.get().bookcase!.photos[1]).toMatchObject({ own: 1, spots: [] });
  await deletePicture(second);
  expect(state.get()).toMatchObject({ page: 0, bookcase: { count: 1, photos: [{ own: 1 }] } });
});
