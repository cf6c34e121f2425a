/*
 * Generates a big library from a fixed seed and turns it into SQL. `largeFamily` makes the rows,
 * `statementsFor` packs them as JSON into inserts, and `storeRows` runs these in turn. Ids,
 * choices and most dates draw from one shared `Chance`, so the order of the draws decides the
 * values: one more draw in the middle changes those after it. The dates also count back from
 * `now`, so equal rows need an equal `now`.
 */
import { localDateTime } from '@/lib/day';
import { type SqlValue } from '@/platform/sqlite-types';
import { type Sql } from '@/store/db';

import { ENTRIES, insightOf } from '../../service/catalogue/books';
import { type Entry } from '../../service/catalogue/entry';
import { Chance } from './chance';

type Row = Record<string, SqlValue> & { id: string };
export type FamilyRows = Record<string, Row[]>;

const DAY_MS = 86_400_000;

/**
 * The other tables follow from these counts or have a fixed number of rows, such as 800 words,
 * whatever the `size`.
 */
export const LARGE = { books: 5_000, readings: 30_000, lists: 200, children: 4 };

/**
 * A family that has read for years and keeps what it buys: the rows of its library by table, as its
 * phone holds them after a sync. For so many books, the catalogue's invented ones are repeated with
 * new numbers.
 */
export function largeFamily(size = LARGE, now = new Date()): FamilyRows {
  // The methods of `Chance` are arrow functions, so they can be taken out of it and still share
  // its state.
  const { below, next: random, pick } = new Chance(1);
  const newId = () => {
    const hex = Array.from({ length: 32 }, () => below(16).toString(16)).join('');
    // Shapes 32 hex digits as a version 4 UUID. Digits 13 and 17 are dropped for the fixed `4` and
    // `8`.
    return hex.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12})$/, '$1-$2-4$3-8$4-$5');
  };
  // `random` may give 0 but stays below 1, so a time can be `now` itself but not later.
  const daysAgo = (most: number) =>
    localDateTime(new Date(now.getTime() - random() * most * DAY_MS));
  const times = <T>(count: number, make: (at: number) => T) =>
    Array.from({ length: count }, (_, at) => make(at));

  const ids = new Map<string, string>();
  // A volume may name its set before the set's own row is made. So an id is made at the first
  // mention and kept, separately for each edition.
  const idOf = (edition: number, key: string) => {
    const name = `${edition}:${key}`;
    if (!ids.has(name)) ids.set(name, newId());
    return ids.get(name)!;
  };
  const insights = new Map(ENTRIES.map((entry) => [entry, insightOf(entry)]));
  // `at` is the book's place among all books, not within its edition, which keeps ISBNs and `rev`
  // distinct: place 42 gives `9790000000042` and `rev` 43.
  const toBook = (entry: Entry, edition: number, at: number): Row => {
    const insight = insights.get(entry);
    return {
      id: idOf(edition, entry.key),
      isbn: `979${String(at).padStart(10, '0')}`,
      title: edition ? `${entry.title} ${edition + 1}` : entry.title,
      author: entry.author,
      publisher: entry.publisher,
      cover_url: `/covers/${entry.key}.webp`,
      meta_source: 'catalog',
      insight: insight ? JSON.stringify(insight) : null,
      ai_status: insight ? 'done' : 'none',
      kind: entry.kind ?? (entry.set ? 'volume' : 'single'),
      parent_id: entry.set ? idOf(edition, entry.set[0]) : null,
      volume_no: entry.set?.[1] ?? null,
      text_form: entry.lang === 'wordless' ? 'wordless' : 'printed',
      audience: entry.audience ?? 'kids',
      series: entry.series?.[0] ?? null,
      pages: entry.pages,
      price: entry.price,
      pubdate: entry.published,
      rev: at + 1,
    };
  };
  // Goes through the catalogue again and again. If it had 300 entries, place 650 would be entry 50
  // of edition 2, with ` 3` after its title.
  const books = times(size.books, (at) =>
    toBook(ENTRIES[at % ENTRIES.length]!, Math.floor(at / ENTRIES.length), at),
  );

  // Children are three years apart: in 2025, the one at 1 is born on 2020-05-11. The index is the
  // day's last digit, so this holds for ten children at most.
  const children = times(size.children, (at) => ({
    id: newId(),
    name: ['豆包', '果果', '团子', 'Mia'][at] ?? `Child ${at + 1}`,
    birthday: `${now.getFullYear() - 2 - at * 3}-05-1${at}`,
    created_at: daysAgo(2000),
  }));

  const bookcases = times(8, (at) => ({ id: newId(), name: `Bookcase ${at + 1}`, role: 'shelf' }));
  // Six strips in each bookcase, one starting at every sixth. The last runs from 0.83 to 0.98, so
  // they neither overlap nor pass 1.
  const spots = bookcases.flatMap((bookcase) =>
    times(6, (at) => ({
      id: newId(),
      name: '',
      role: 'spot',
      parent_id: bookcase.id,
      region: JSON.stringify({ x: 0.1, y: at / 6, w: 0.8, h: 0.15 }),
    })),
  );
  const lender = { id: newId(), name: 'Library', kind: 'lender' };
  const places = [...bookcases, ...spots, lender];

  const familySets = times(20, (at) => ({
    id: newId(),
    title: `Box ${at + 1}`,
    created_at: daysAgo(900),
  }));
  // One copy of each book. About one in twenty is marked deleted, and only those have a reason and
  // a date. Volumes get no place of their own.
  const shelf = books.map((book) => {
    const isAway = random() < 0.05;
    return {
      id: newId(),
      book_id: book.id,
      created_at: daysAgo(1800),
      location_id: book.parent_id ? null : pick(places).id,
      set_id: random() < 0.02 ? pick(familySets).id : null,
      cover_url: random() < 0.02 ? '/family/cover.jpg' : null,
      deleted: Number(isAway),
      away_reason: isAway ? pick(['returned', 'given', 'lost']) : null,
      away_at: isAway ? daysAgo(300) : null,
    };
  });
  // These rows have no `id`, hence the cast.
  const setMembers = books
    .filter((book) => book.kind === 'set')
    .map((set) => ({ set_id: set.id, book_id: pick(books).id, no: 99 }) as unknown as Row);

  // Children ask for the same few books again and again.
  const anyBook = () => books[Math.floor(random() ** 2 * books.length)]!.id;
  // `anyBook` squares its draw, so half of the readings fall on the first quarter of the books: a
  // draw of 0.5 gives place 1,250 of 5,000.
  const readings = times(size.readings, () => {
    // Drawn once, so that `read_at` and `logged_at` agree.
    const readAt = daysAgo(1500);
    return {
      id: newId(),
      book_id: anyBook(),
      child_id: random() < 0.05 ? null : pick(children).id,
      user_name: pick(['妈妈', '爸爸']),
      read_at: readAt,
      logged_at: readAt,
      duration_min: 5 + below(30),
      page_no: random() < 0.2 ? 1 + below(40) : null,
      mode: random() < 0.7 ? 'together' : 'solo',
      finished: random() < 0.1 ? 1 : null,
      reaction: random() < 0.3 ? pick(['loved', 'neutral', 'not_interested']) : null,
      age_months: 24 + below(100),
    };
  });

  // Places 0, 4, 8 and so on are the family's own: 50 of 200 lists.
  const lists = times(size.lists, (at) => ({
    id: newId(),
    title: `List ${at + 1}`,
    kind: at % 4 ? 'official' : 'family',
    sort_key: at,
    created_at: daysAgo(1000),
  }));
  // Positions run from 1000 to 25000. The picks are independent, so a list may hold a book twice.
  const items = lists.flatMap((list) =>
    times(25, (at) => ({
      id: newId(),
      list_id: list.id,
      book_id: pick(books).id,
      position: (at + 1) * 1000,
      created_at: daysAgo(1000),
    })),
  );

  const plans = children.map((child) => ({
    id: newId(),
    child_id: child.id,
    created_at: localDateTime(new Date(now.getTime() - 2 * DAY_MS)),
    content: JSON.stringify({
      days: times(7, () => ({ books: [{ book_id: anyBook() }, { book_id: anyBook() }] })),
    }),
  }));

  // `books` and `set_members` don't pass through here: the former have their own `rev`, the latter
  // go without.
  const synced = (rows: Row[]): Row[] => rows.map((row) => ({ ...row, rev: 1 }));
  return {
    books,
    set_members: setMembers,
    children: synced(children),
    book_locations: synced(places),
    family_sets: synced(familySets),
    family_books: synced(shelf),
    family_book_facts: synced(
      times(400, (at) => ({
        id: newId(),
        book_id: pick(books).id,
        ...(at % 2
          ? { field: 'read_before', value: 'import' }
          : { field: 'text_form', value: 'printed' }),
      })),
    ),
    reading_logs: synced(readings),
    plans: synced(plans),
    goals: synced(children.map((child) => ({ id: newId(), child_id: child.id }))),
    wishlist: synced(
      times(150, () => ({ id: newId(), book_id: pick(books).id, created_at: daysAgo(300) })),
    ),
    family_vocab: synced(
      times(800, (at) => ({
        id: newId(),
        book_id: anyBook(),
        word: `word${at}`,
        created_at: daysAgo(900),
      })),
    ),
    family_notes: synced(
      times(200, () => ({
        id: newId(),
        book_id: anyBook(),
        body: '还想再读一遍',
        created_at: daysAgo(900),
      })),
    ),
    book_lists: synced(lists),
    book_list_items: synced(items),
    list_stars: synced(lists.slice(0, 10).map((list) => ({ id: newId(), list_id: list.id }))),
    list_follows: synced(
      lists
        .slice(0, children.length)
        .map((list, at) => ({ id: newId(), child_id: children[at]!.id, list_id: list.id })),
    ),
  };
}

/** The statements that write the rows as they are, table by table. */
export function statementsFor(family: FamilyRows): [sql: string, params: string[]][] {
  return Object.entries(family).flatMap(([table, rows]) => {
    // Rows of one table may differ in their fields, so the columns are gathered from all of them.
    // Where a row lacks one, `->>` gives NULL.
    const columns = [...new Set(rows.flatMap((row) => Object.keys(row)))];
    // `json_each` yields one `value` per row of the array, so a single parameter carries them all,
    // however many columns there are. Numbers stay numbers, and a field that holds JSON as text
    // arrives as that same text. Table and column names go into the SQL as they are, so they must
    // be plain identifiers.
    const insert = `INSERT OR REPLACE INTO ${table} (${columns.join(', ')})
      SELECT ${columns.map((column) => `value ->> '${column}'`).join(', ')} FROM json_each(?)`;
    // At most 1,000 rows go into a statement: 2,500 make parts of 1,000, 1,000 and 500. A table
    // without rows makes no statement.
    const parts = Array.from({ length: Math.ceil(rows.length / 1000) }, (_, at) =>
      rows.slice(at * 1000, (at + 1) * 1000),
    );
    return parts.map((part): [string, string[]] => [insert, [JSON.stringify(part)]]);
  });
}

/**
 * No transaction is opened here, so if a statement fails, the caller decides what becomes of those
 * before it.
 */
export async function storeRows(db: Sql, family: FamilyRows): Promise<void> {
  for (const [sql, params] of statementsFor(family)) await db.run(sql, params);
}
