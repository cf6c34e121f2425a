/*
 * Runs pulled rows and books through the merge into a local database and compares what the tables
 * hold afterwards. Most rules are cases for one shared test, which inserts the phone's rows,
 * applies the pulled ones and reads the table back. The tests after it need steps of their own,
 * such as an added column, clashing ISBNs or rows that arrive in separate pulls. The database is
 * reset before each test, so none depends on another's rows.
 */
import { type PulledRow } from '@/api/wire/sync';
import { setClock } from '../../tests/support/clock';
import { insert, rowsOf } from '../../tests/support/rows';
import { listLocations } from '@/store/book-places';
import { getDb, resetLocalData } from '@/store/db';
import { collectDirty } from '@/store/dirty-rows';
import { type SqlRow } from '@/platform/sqlite-types';
import { type SyncedTable, TABLES } from '@/store/schema';

import { applyRemoteBooks } from './remote-books';
import { applyRemoteRows } from './remote-rows';
import { stamp } from './stamp';

beforeEach(() => resetLocalData());

/**
 * Rows of one call are merged together, as those of one page are. The swap of two books needs
 * this: applied alone, `a` would take duck while `b` still had it.
 */
const apply = async (table: SyncedTable, ...rows: PulledRow[]) =>
  (await getDb()).withExclusiveTransaction((tx) => applyRemoteRows(tx, table, rows));

type Case = [what: string, table: SyncedTable, local: SqlRow[], pulled: PulledRow[], now: object[]];

const shelf = { book_id: 'bear' };
const goals = { child_id: 'mia' };
/**
 * In the results, `rev` is the revision that an unsent change builds on. It stays 3 when the
 * pulled 7 isn't taken over, but a row that joins the family's takes over its 4 along with its id.
 */
const cases: Case[] = [
  [
    'an unsent change stays, and still says what it was made of',
    'children',
    [{ id: 'a', name: 'Mia', rev: 3, dirty: 1 }],
    [{ id: 'a', name: 'Maya', rev: 7 }],
    [{ name: 'Mia', rev: 3, dirty: 1 }],
  ],
  [
    'a deletion wins over it',
    'children',
    [{ id: 'a', name: 'Mia', rev: 3, dirty: 1 }],
    [{ id: 'a', name: 'Maya', rev: 7, deleted: 1 }],
    [{ name: 'Maya', rev: 7, dirty: 0, deleted: 1 }],
  ],
  [
    'what the service leaves out stays, and so does the first day',
    'children',
    [{ id: 'a', name: 'Mia', birthday: '2022-02-02', created_at: '2024-01-01 10:00:00' }],
    [{ id: 'a', gender: 'girl', created_at: '2025-01-01 10:00:00', rev: 2 }],
    [{ name: 'Mia', birthday: '2022-02-02', gender: 'girl', created_at: '2024-01-01 10:00:00' }],
  ],
  [
    'two phones shelved one book: a clean row gives way',
    'family_books',
    [{ id: 'mine', ...shelf, note: 'old' }],
    [{ id: 'theirs', ...shelf, rev: 4 }],
    [{ id: 'theirs', note: null, rev: 4 }],
  ],
  [
    'two phones shelved one book: an unsent row goes on under the known id',
    'family_books',
    [{ id: 'mine', ...shelf, note: 'top shelf', dirty: 1 }],
    [{ id: 'theirs', ...shelf, rev: 4 }],
    [{ id: 'theirs', note: 'top shelf', rev: 4, dirty: 1 }],
  ],
  [
    'two phones made a child’s first goals: the unsent ones keep what only the others say',
    'goals',
    [{ id: 'mine', ...goals, times_per_week: 3, dirty: 1 }],
    [{ id: 'theirs', ...goals, times_per_week: 5, plan_style: 'school', rev: 4 }],
    [{ id: 'theirs', times_per_week: 3, plan_style: 'school', rev: 4, dirty: 1 }],
  ],
  [
    'a settings row that is gone elsewhere does not touch the child’s other one',
    'goals',
    [{ id: 'mine', ...goals, times_per_week: 3 }],
    [{ id: 'theirs', ...goals, deleted: 1, rev: 4 }],
    [{ id: 'mine', times_per_week: 3, deleted: 0 }],
  ],
  [
    'two books change places',
    'family_books',
    [
      { id: 'a', book_id: 'bear' },
      { id: 'b', book_id: 'duck' },
    ],
    [
      { id: 'a', book_id: 'duck', rev: 5 },
      { id: 'b', book_id: 'bear', rev: 6 },
    ],
    [
      { id: 'a', book_id: 'duck' },
      { id: 'b', book_id: 'bear' },
    ],
  ],
  [
    'rows leave their books to new ones, also to what has left the shelf',
    'family_books',
    [
      { id: 'a', book_id: 'bear', note: 'old' },
      { id: 'b', book_id: 'cat' },
    ],
    [
      { id: 'c', book_id: 'cat', rev: 4, deleted: 1, away_reason: 'given' },
      { id: 'a', book_id: 'duck', rev: 5 },
      { id: 'b', book_id: 'hen', rev: 5 },
      { id: 'd', book_id: 'bear', rev: 6, deleted: 0, away_reason: null },
    ],
    [
      { id: 'c', away_reason: 'given' },
      { id: 'd', book_id: 'bear' },
      { id: 'a', book_id: 'duck', note: 'old' },
      { id: 'b', book_id: 'hen' },
    ],
  ],
  [
    'values are stored as the app reads them',
    'reading_logs',
    [],
    [
      { id: 'a', ...shelf, read_at: '2026-03-01T08:15:00Z', reason_tags: ['fun'], finished: true },
      { id: 'b', ...shelf, deleted: false },
    ],
    [
      { read_at: '2026-03-01 08:15:00', reason_tags: '["fun"]', finished: 1 },
      { read_at: '2026-05-01 12:00:00', deleted: 0 },
    ],
  ],
  [
    'a log that comes without its time keeps the stored one',
    'reading_logs',
    [{ id: 'a', ...shelf, read_at: '2024-05-01 08:00:00' }],
    [{ id: 'a', duration_min: 9, rev: 2 }],
    [{ read_at: '2024-05-01 08:00:00', duration_min: 9, book_id: 'bear' }],
  ],
];

test.each(cases)('%s', async (_, table, local, pulled, now) => {
  // The clock has to stand still before the rows are applied, because a log that is new here and
  // has no `read_at` gets the current time.
  setClock('2026-05-01T12:00:00');
  await insert(table, ...local);
  await apply(table, ...pulled);
  // Only the columns that a case names are compared, but the number of rows and their order must
  // match too.
  expect(await rowsOf(table)).toMatchObject(now);
  jest.useRealTimers();
});

test('what only a newer version reads stays as others write it, also while an older one has the file', async () => {
  const db = await getDb();
  await db.exec(`ALTER TABLE family_books ADD COLUMN moods TEXT`);
  // `moods` has a column by now and is stored as JSON text. `unheard_of` has none, and must not
  // make the whole write fail.
  await apply('family_books', { id: 'a', ...shelf, moods: ['calm'], unheard_of: 1, rev: 2 });
  expect(await rowsOf('family_books')).toMatchObject([{ moods: '["calm"]' }]);
  await db.run(`UPDATE family_books SET dirty = 1`);
  // The stored text has to go out as a list again, or other phones would get a string.
  expect((await collectDirty()).family_books).toMatchObject([{ moods: ['calm'] }]);
});

test('what is no time becomes now', () => {
  setClock('2026-05-01T12:00:00');
  // The time of day is kept and its offset ignored: 08:15 with `+08:00` gives the same text as
  // 08:15 with `Z` in the cases above.
  expect(stamp('2026-03-01T08:15:00.000+08:00')).toBe('2026-03-01 08:15:00');
  expect([stamp('yesterday'), stamp(null)]).toEqual(Array(2).fill('2026-05-01 12:00:00'));
  jest.useRealTimers();
});

test('a book that waits under an ISBN turns out to be the catalogue’s, any other one yields it', async () => {
  await insert(
    'books',
    { id: 'local', isbn: '1', title: '待识别', pending: 1 },
    { id: 'old', isbn: '2', title: 'Old', series: 'Bears' },
    { id: 'new', isbn: '3', title: 'New', series: 'Ducks', audience: 'kids' },
  );
  // All that is kept of a book, such as a word, a wish or a photographed page, has to follow it to
  // its new id.
  const about = Object.entries(TABLES).filter(([, columns]) => 'book_id' in columns);
  for (const [table, columns] of about) {
    // Columns that SQLite won't fill by itself. Taking them from the schema means that a new table
    // with a `book_id` is tested without a change here.
    const needed = Object.entries(columns).filter(
      ([, type]) => /NOT NULL|KEY/.test(type) && !type.includes('DEFAULT'),
    );
    await insert(table, Object.fromEntries(needed.map(([name]) => [name, 'local'])));
  }
  const db = await getDb();
  // ISBN 1 belongs to `local`, which is pending, so it becomes `bear`. Two pulled books claim ISBN
  // 2, and the last one, `twin`, gets it. So `old` loses it, and `new` ends up with none, as its
  // former 3 is overwritten too.
  const remaps = await db.withExclusiveTransaction((tx) =>
    applyRemoteBooks(tx, [
      { id: 'bear', isbn: '1', title: 'Bear' },
      { id: 'new', isbn: '2', title: 'Newer', audience: null },
      { id: 'twin', isbn: '2', title: 'Twin' },
    ]),
  );
  expect(remaps).toEqual([{ from: 'local', to: 'bear' }]);
  // Exactly one row per table proves that it was moved, not copied. The table's name is compared
  // along with it so that a failure shows which table it was.
  for (const [table] of about) {
    expect([table, await rowsOf(table)]).toMatchObject([table, [{ book_id: 'bear' }]]);
  }
  const books = await db.getAll(`SELECT id, isbn, title, series, audience FROM books ORDER BY id`);
  // `local` must be gone. `new` keeps its series, which wasn't sent, but loses its audience, which
  // was sent as null.
  expect(books).toMatchObject([
    { id: 'bear', isbn: '1' },
    { id: 'new', isbn: null, title: 'Newer', series: 'Ducks', audience: null },
    { id: 'old', isbn: null, series: 'Bears' },
    { id: 'twin', isbn: '2' },
  ]);
});

test('spots that come to a new phone are counted as on the one where they were drawn', async () => {
  const spot = (id: string, minute: number): PulledRow => ({
    id,
    kind: 'home',
    role: 'spot',
    created_at: `2026-05-01 10:0${minute}:00`,
  });
  // The spot drawn later arrives first, in a pull of its own, so an order by arrival would fail.
  // Only the pulled `created_at` can put them right.
  await apply('book_locations', spot('second', 2));
  await apply('book_locations', spot('first, renamed later', 1));
  expect((await listLocations()).map(({ id }) => id)).toEqual(['first, renamed later', 'second']);
});
