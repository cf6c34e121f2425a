/*
 * Tests the choice and order of books from nextBooks, on a service started anew for each test. The
 * cases fill one family's shelf, then ask for pages as a phone would, handing back the page just
 * shown as the books to skip. nextBooks remembers replaced books outside the service, so a run of
 * pages must begin with an empty skip, which clears them.
 */
import { type Book, insertBook } from '../books/catalogue';
import { writeRow } from '../core/rows';
import { testService } from '../test-client';
import { nextBooks } from './school';

let running: Awaited<ReturnType<typeof testService>>;
beforeEach(async () => {
  running = await testService();
});
afterEach(() => running.close());

const DAY_MS = 86_400_000;

type Made = Partial<Book> & { id: string; isRead?: boolean };

const many = (title: string, count: number): Made[] =>
  Array.from({ length: count }, (_, at) => ({ id: `${title} ${at + 1}` }));
/** A series of which the child has read the first book. */
const begun = (series: string): Made[] =>
  [1, 2].map((no) => ({ id: `${series} ${no}`, series, series_no: no, isRead: no === 1 }));

/**
 * Puts the books on the shelf, and logs a reading for those marked isRead under the same child
 * that next asks for.
 */
function fill(books: Made[]) {
  const { service } = running;
  for (const { isRead, ...book } of books) {
    const { id } = insertBook(service, { title: book.id, ...book });
    writeRow(service, 'home', 'family_books', id, { book_id: id, created_at: '2025-01-01' });
    const log = { book_id: id, child_id: 'mia', read_at: '2026-01-01' };
    if (isRead) writeRow(service, 'home', 'reading_logs', id, log);
  }
}

const next = (skip: string[] = [], count = 5) =>
  nextBooks(running.service, { familyId: 'home', childId: 'mia', skip, count }).map(
    ({ book_id }) => book_id,
  );

/** The first page, and one for each tap on "Shuffle". */
function pages(taps: number, count?: number): string[][] {
  const shown = [next([], count)];
  for (let tap = 0; tap < taps; tap += 1) shown.push(next(shown.at(-1), count));
  return shown;
}

// Four books are unread and a page holds five, so only their order can change. Three taps give
// four pages, one for each book in front.
test('where all unread books are on the page, “Shuffle” puts each of them in front once', () => {
  fill([...many('Bear', 3), ...begun('Fox')]);
  const shown = pages(3);
  const unread = ['Bear 1', 'Bear 2', 'Bear 3', 'Fox 2'];
  for (const page of shown) expect(page.toSorted()).toEqual(unread);
  expect(shown.map(([first]) => first).toSorted()).toEqual(unread);
});

// The unread books are 8 + 5 + 3 = 16, and four pages of four have just 16 places, so a single
// repeat would fail.
test('“Shuffle” goes on until all books have come, in both languages and with every series', () => {
  fill([...many('小熊', 8), ...many('Bear', 5), ...['Hare', 'Owl', 'Fox'].flatMap(begun)]);
  writeRow(running.service, 'home', 'goals', 'goals', { child_id: 'mia', en_share: 50 });
  expect(new Set(pages(3, 4).flat()).size).toBe(16);
});

test('books that suit equally well take turns week by week', () => {
  fill(many('Bear', 10));
  const came = new Set<string>();
  for (let week = 0; week < 8; week += 1) {
    const page = next();
    page.forEach((id) => came.add(id));
    // Three days later it must still be the same week. The four days below complete the seven.
    running.clock.now += 3 * DAY_MS;
    expect(next()).toEqual(page);
    running.clock.now += 4 * DAY_MS;
  }
  expect(came.size).toBe(10);
});

test('only a book that was evaluated is said to be just the right level', () => {
  const independent_read_age = { min: 6, max: 9 };
  fill([
    { id: 'Owl', insight: JSON.stringify({ independent_read_age }) },
    { id: 'Bear', insight: '{}', pages: 80 },
  ]);
  // Without a birthday there is no age to compare, and Owl couldn't be "fit" either.
  writeRow(running.service, 'home', 'children', 'mia', { birthday: '2018-10-01' });
  const asked = { familyId: 'home', childId: 'mia', skip: [], count: 5 };
  const said = nextBooks(running.service, asked).map(({ book_id, why }) => [book_id, why.code]);
  expect(said).toEqual([
    ['Owl', 'fit'],
    ['Bear', 'unread'],
  ]);
});
