/*
 * Checks grouping books into sets and taking them off the shelf, against a real database and the
 * notice inbox. The tests share that database and build on each other, so their order matters: a
 * set made in one is expected in the next.
 */
import { getCapsuleState, resetCapsule } from '@/capsule';
import { getShelfView, setSetMode } from '@/shelf/view-settings';
import { getDb } from '@/store/db';
import { listFamilySets, loadFoldSets } from '@/store/family-sets';
import { listPartialSets } from '@/store/sets';
import { listShelfBooks } from '@/store/shelf-books';
import { strings } from '@/strings';

import { insert, insertBooks, rowsOf } from '../../../tests/support/rows';
import { foldShelf, type ShelfEntry, volumesOf } from '../facts/fold';
import { mergeBooks, mergeIntoSet, mergeTargets, offShelfIds, takeOff } from './batch';

const t = strings('en');

/**
 * Reads the tables and folds them anew, so call it again after a change. `pick` looks among the
 * top-level entries, keeps their order and drops ids it doesn't find.
 */
async function shelf() {
  const content = {
    shelfBooks: await listShelfBooks(),
    partialSets: await listPartialSets(),
    familySets: await listFamilySets(),
    foldSets: await loadFoldSets(),
  };
  const folded = foldShelf(content, 'Untitled set');
  const pick = (...ids: string[]) => folded.topLevelBooks.filter(({ id }) => ids.includes(id));
  return { content, folded, pick };
}

const idsOf = (books: { id: string }[]) => books.map(({ id }) => id).sort();
/** The newest notice in the inbox, once it has had time to get there. */
async function notice() {
  await new Promise((resolve) => setTimeout(resolve, 20));
  return getCapsuleState().inbox[0];
}

/**
 * `books` goes into the statement as it is, so it has to be a list of quoted ids.
 */
const file = async (setId: string, books: string) =>
  (await getDb()).run(`UPDATE family_books SET set_id = ? WHERE book_id IN (${books})`, [setId]);

beforeAll(async () => {
  await insert('family_sets', { id: 'kept', title: 'Kept', created_at: '2026-01-01' });
  await insert('family_sets', { id: 'old', title: 'Old', created_at: '2026-01-02' });
  await insertBooks(
    { id: 'owls', kind: 'set' },
    ...['o1', 'o2', 'o3'].map((id, at) => ({
      id,
      kind: 'volume',
      parent_id: 'owls',
      volume_no: at + 1,
      shelved: true,
    })),
    { id: 'x', shelved: true },
    { id: 'y', shelved: true },
  );
  // Volume 'o1' now sits in 'old' beside 'x', while 'o2' and 'o3' stay under 'owls'.
  await file('old', `'o1', 'x'`);
  await file('kept', `'y'`);
});

afterAll(resetCapsule);

test('picked sets stand for their books', async () => {
  const { folded, pick } = await shelf();
  const items = pick('owls', 'old');
  // 'owls' gives 'o2' and 'o3', and 'old' gives 'o1' and 'x'.
  expect(idsOf(mergeBooks(items, folded))).toEqual(['o1', 'o2', 'o3', 'x']);
  // Here 'owls' is listed by its own id, as a book of the catalogue, and its volumes are not
  // named. 'old' is replaced by its two books.
  expect(offShelfIds(items, folded).sort()).toEqual(['o1', 'owls', 'x']);
});

test('a set that grouping leaves empty goes, and what was said of its view', async () => {
  const { content, folded } = await shelf();
  setSetMode('old', 'spread');
  const books = volumesOf(folded, 'old');
  // Both books of 'old' move out, so it is pruned and its 'spread' setting goes too. The spaces
  // around the title are not kept.
  await mergeIntoSet({ books, title: ' New ', target: null }, content, t);

  const [made, ...others] = await listFamilySets();
  expect([made.title, made.count, idsOf(others)]).toEqual(['New', 2, ['kept']]);
  expect(getShelfView().overrides).toEqual({});
  expect(await notice()).toMatchObject({ tone: 'success', route: `/family-set/${made.id}` });
});

test('books can go back to the set of the catalogue that they left', async () => {
  const { content, folded } = await shelf();
  const isO1 = ({ id }: ShelfEntry) => id === 'o1';
  const books = [...folded.volumesBySet.values()].flat().filter(isO1);
  // 'o1' came from 'owls' and has left it, so that set is offered first, its count of 3 including
  // 'o1'. 'Kept' precedes 'New' because it is passed as picked.
  const targets = mergeTargets(books, new Set(['kept']), folded, content);
  expect(targets.map(({ title, count }) => [title, count])).toEqual([
    ['owls', 3],
    ['Kept', 1],
    ['New', 2],
  ]);
  await mergeIntoSet({ books, title: 'owls', target: targets[0] }, content, t);
  expect(await rowsOf('family_books', `set_id = 'owls'`)).toMatchObject([{ book_id: 'o1' }]);
  expect(await notice()).toMatchObject({ route: '/book/owls' });
});

test('the notice names the lender where all went back to one', async () => {
  await insert('book_locations', { id: 'library', kind: 'lender', name: 'Library' });
  const db = await getDb();
  await db.run(`UPDATE family_books SET location_id = 'library' WHERE book_id IN ('o2', 'o3')`);
  await takeOff(['o2'], 'returned', t);
  expect(await notice()).toMatchObject({ detail: t.awayBatch.doneReturned('Library') });
  // 'o3' has a lender and 'y' has none, so no common name can be given.
  await takeOff(['o3', 'y'], 'returned', t);
  expect(await notice()).toMatchObject({ detail: t.awayBatch.doneReturned(null) });
  expect(idsOf((await shelf()).content.shelfBooks)).toEqual(['o1', 'x']);
});
