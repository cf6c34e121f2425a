/*
 * Checks both corrections of a misfiled ISBN through the routes: a number that belongs to a set,
 * and one that belongs to a volume. A test starts with a fresh service, creates a book by sync,
 * confirms the correction, and then reads the family's rows back to see where the book stands and
 * what was read. Confirmations are sent twice, since a repeat has to give the same answer without
 * doing the work again.
 */
import { ENTRIES, idOf } from '../../catalogue/books';
import { type Person, testService } from '../../test-client';

type Running = Awaited<ReturnType<typeof testService>>;
let service: Running;
let mum: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
});
afterEach(() => service.close());

const ISBN = '9799900000018';

/** A book that only this family has, on its shelf and read once. */
async function ownBook(title: string, set_id: string | null = null) {
  const id = 'own';
  const { id_map } = await mum.sync(
    {
      family_books: [{ id: 'row', client_rev: 0, book_id: id, location_id: 'basket', set_id }],
      plan_picks: [{ id: 'pick', client_rev: 0, book_id: id, child_id: 'mia' }],
      reading_logs: [{ id: 'log', client_rev: 0, book_id: id, read_at: '2026-03-01T20:00:00' }],
    },
    { pending_books: [{ id, isbn: ISBN, title }] },
  );
  // The book was sent under a temporary id. The routes need the one that the service gave it.
  return id_map.books[id] as string;
}

const scan = async () => (await mum.post('/books/lookup', { isbn: ISBN })).body.book;

/** Titles on the shelf, and of what was read. */
async function family() {
  const request = { since: 0, push_id: 'all', unacked: [], changes: {} };
  const { changes } = (await mum.post('/sync', request)).body;
  const books = new Map<string, any>(changes.books.map((book: any) => [book.id, book]));
  const titles = (rows: any[]) =>
    rows.filter(({ deleted }) => !deleted).map((row) => books.get(row.book_id)?.title);
  // A book may be on the shelf without a place of its own, so `placed` is narrower than `shelf`.
  const placed = changes.family_books.filter((row: any) => row.location_id);
  return {
    books,
    shelf: titles(changes.family_books).sort(),
    placed: titles(placed).sort(),
    filed: titles(changes.family_books.filter((row: any) => row.set_id)),
    picked: titles(changes.plan_picks),
    read: titles(changes.reading_logs),
  };
}

/**
 * Unless a test says otherwise, the book is the first of the volumes and the family has them all.
 */
const confirm = (kind: string, id: string, body: object) =>
  mum.post(`/books/${id}/${kind}/confirm`, { self_no: 1, have: 'all', ...body });

test.each([
  ['stands with it', null, ['Night Birds']],
  ['stays in the family’s own one', 'ours', ['Night Birds', 'Owl']],
])('a number that is a set’s: the book joins it, %s and keeps what was read', async (...row) => {
  const [, ownSet, placed] = row;
  const id = await ownBook('Owl', ownSet);
  expect((await mum.post(`/books/${id}/set-isbn/check`)).body).toMatchObject({
    isbn: ISBN,
    verdict: 'auto',
    case: null,
  });
  const request = { set_title: 'Night Birds', volumes: ['Owl', 'Bat'] };
  const { body } = await confirm('set-isbn', id, request);
  expect(body.status).toBe('applied');
  // The answer may be lost, and the request sent again.
  expect((await confirm('set-isbn', id, request)).body).toEqual(body);
  // Scanning the number now has to find the set, since the book has given it up.
  expect((await scan()).id).toBe(body.set_id);
  const { books, ...kept } = await family();
  // The expected places follow from `putIntoSet`: the new set takes over the basket. Owl then
  // loses its own place, unless it is filed in the family set `ours`, where it keeps it. Bat is
  // shelved without a place in both cases.
  const shelf = ['Bat', 'Night Birds', 'Owl'];
  const filed = ownSet ? ['Owl'] : [];
  expect(kept).toEqual({ shelf, placed, filed, read: ['Owl'], picked: ['Owl'] });
  // The book keeps its id while it becomes a volume, which is why its readings and plans need no
  // move.
  expect(books.get(id)).toMatchObject({ kind: 'volume', parent_id: body.set_id, isbn: null });
});

test.each([
  ['the whole set', 'all', ['Bat', 'Night Birds', 'Owl'], ['Night Birds']],
  ['only this book', 'this', ['Owl'], ['Owl']],
])('a number that is one volume’s, of which the family has %s', async (_, have, shelf, picked) => {
  const id = await ownBook('Night Birds', 'ours');
  const request = { volumes: ['Owl', 'Bat'], have };
  const { body } = await confirm('isbn-to-volume', id, request);
  // By now the box has no number, so the repeat is answered by finding the volume with this title
  // that has one.
  expect((await confirm('isbn-to-volume', id, request)).body).toEqual(body);
  expect((await scan()).id).toBe(body.volume_id);
  // With `all`, the box keeps its row and plan, and the volumes are shelved beside it. With
  // `this`, row and plan go over to Owl and the box leaves the shelf. The reading goes to Owl
  // either way.
  expect(await family()).toMatchObject({
    shelf,
    placed: picked,
    filed: picked,
    read: ['Owl'],
    picked,
  });
});

test.each(['all', 'this'])(
  'a box stays where it stands when somebody who may only log says that its number is one volume’s: has %s',
  async (have) => {
    const id = await ownBook('Night Birds');
    // Without `inventory`, the number and the readings still move, but the shelf rows stay as they
    // are, whatever `have` says.
    const perms = JSON.stringify({ inventory: false });
    service.service.db.run(`UPDATE members SET role = 'member', perms = ?`, perms);
    await confirm('isbn-to-volume', id, { volumes: ['Owl', 'Bat'], have });
    const shelf = ['Night Birds'];
    expect(await family()).toMatchObject({ shelf, placed: shelf, read: ['Owl'] });
    expect((await scan()).title).toBe('Owl');
  },
);

test('what other families have too is looked at first, and can be sent again', async () => {
  const shared = ENTRIES.find(({ set, kind }) => !set && !kind)!;
  const id = idOf(shared.key);
  const request = { set_title: 'Box', volumes: [shared.title, 'Bat'], have: 'this' };
  expect((await confirm('set-isbn', id, request)).body).toEqual({ status: 'open' });
  const check = async () => (await mum.post(`/books/${id}/set-isbn/check`)).body.case;
  const { volumes } = request;
  expect(await check()).toMatchObject({ status: 'open', set_title: 'Box', volumes, self_no: 1 });
  // Moves the service's clock on by one hour, after which the review has ended and the case is
  // turned down.
  service.clock.now += 3_600_000;
  expect(await check()).toMatchObject({ status: 'rejected' });
});
