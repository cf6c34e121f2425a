/*
 * Checks how the days of a plan get their dates, which readings count for which day, and which day
 * is shown first. The clock stands still and the common rows are written once, before the first
 * test. Tests that need other readings add them under book ids of their own, so the earlier
 * results stay valid.
 */
import { setClock } from '../../tests/support/clock';
import { insert, insertBooks } from '../../tests/support/rows';
import {
  datePlanDays,
  defaultSelectedDate,
  isPlanRead,
  type PlanDay,
  plannedBookCount,
  readBookCount,
} from './plan-days';
import { type PlanContent } from './plans';

/**
 * The log takes the book's id as its own, so this serves for one reading per book. Further
 * readings are inserted with separate ids.
 */
const read = (book_id: string, day: string) =>
  insert('reading_logs', { id: book_id, book_id, child_id: 'mia', read_at: `${day} 19:30:00` });

const ids = (set: Set<string>) => [...set].join();
/**
 * The plan is made on the day before the clock's date, so the first entry is yesterday and the
 * second is today.
 */
const date = (days: PlanContent['days']) =>
  datePlanDays({ created_at: '2026-11-30 08:00:00', plan: { days } }, 'mia');
const day = (...books: string[]) => ({ books: books.map((book_id) => ({ book_id })) });

beforeAll(async () => {
  setClock('2026-12-01 20:00');
  await insertBooks(...['early', 'late', 'waits'].map((id) => ({ id, shelved: true })));
  for (const book_id of ['gone', 'gone-read']) {
    await insertBooks({ id: book_id });
    await insert('family_books', { id: `off-${book_id}`, book_id, deleted: 1 });
  }
  await read('early', '2026-11-29');
  await read('late', '2026-12-01');
  await read('gone-read', '2026-11-30');
});

test('days count from the day the plan was made, and know what was read since', async () => {
  // Dates follow the position in the list: `day: '5'` has no effect, and the empty entry still
  // takes up December 2nd's successor, the 3rd. The reading of `early` on November 29th lies
  // before the plan.
  const days = await date([
    { ...day('##late', 'early'), day: '5' },
    day('late', 'gone'),
    day('gone', 'gone-read'),
    {},
    day('gone'),
  ]);
  const told = ({ date, readBookIds, offShelfIds, done }: PlanDay) =>
    [date, ids(readBookIds), ids(offShelfIds), done].join(' ');
  expect(days.map(told)).toEqual([
    '2026-11-30 late  false',
    '2026-12-01 late gone true',
    '2026-12-02 gone-read gone true',
    '2026-12-03   false',
    '2026-12-04  gone false',
  ]);
  expect(days.map(({ isPast, isToday }) => [isPast, isToday])).toEqual([
    [true, false],
    [false, true],
    ...Array(3).fill([false, false]),
  ]);
  expect(days[0]).toMatchObject({ jsDay: 1, dayOfMonth: 30 });
  // Planned are `late`, `early` and `gone-read`; `gone` left the shelf unread and drops out. Of
  // these, `early` is unread.
  expect([plannedBookCount(days), readBookCount(days)]).toEqual([3, 2]);
  expect(defaultSelectedDate(days)).toBe('2026-12-01');
});

test('a book that the week lists twice is read again on its second day', async () => {
  await insertBooks({ id: 'twice', shelved: true });
  const unread = { books: [{ book_id: 'twice', why: { code: 'unread' } }] };
  const week = [unread, {}, unread];
  const told = async () =>
    (await date(week)).flatMap(({ books: [book], readBookIds }) =>
      book ? [[ids(readBookIds), book.why] as const] : [],
    );
  // This reading falls on a day that lists the book, so it is used up there. The second listing,
  // on December 2nd, comes two days later.
  await read('twice', '2026-11-30');
  expect(await told()).toEqual([
    ['twice', { code: 'unread' }],
    ['', { code: 'reread', days: 2 }],
  ]);
  // Nobody had planned the book for this day, so the reading stands for both days.
  await insert('reading_logs', {
    id: 'between',
    book_id: 'twice',
    child_id: 'mia',
    read_at: '2026-12-01 08:00:00',
  });
  expect((await told()).map(([read]) => read)).toEqual(['twice', 'twice']);
});

test.each([
  ['before the plan was made', ['2026-11-30 07:30:00'], [false, false]],
  ['on the first of its two days', ['2026-12-01 19:30:00'], [true, false]],
  [
    'twice on the first of its two days',
    ['2026-12-01 19:30:00', '2026-12-01 19:50:00'],
    [true, true],
  ],
])('a book that was read %s', async (book_id, times, isRead) => {
  await insertBooks({ id: book_id, shelved: true });
  for (const read_at of times) {
    const log = { id: book_id + read_at, book_id, child_id: 'mia' };
    // The first case has the date of the plan's first day, so only `logged_at`, 07:30 against
    // 08:00, shows that it came before the plan.
    await insert('reading_logs', { ...log, read_at, logged_at: read_at });
  }
  const days = await date([{}, day(book_id), {}, day(book_id)]);
  expect([days[1], days[3]].map(({ readBookIds }) => readBookIds.has(book_id))).toEqual(isRead);
  // The plan holds just this book, so it is finished exactly when the second of the two days is.
  expect(isPlanRead(days)).toBe(isRead[1]);
});

test('once the plan’s days are over, the first unfinished one is shown', async () => {
  const days = await date([day('late'), day('waits')]);
  const over = days.map((one) => ({ ...one, isToday: false }));
  // `late` was read, which finishes November 30th, so the first open day is the one with `waits`.
  expect(defaultSelectedDate(over)).toBe('2026-12-01');
  // The day that the page shows already stays chosen, even though it has been read.
  expect(defaultSelectedDate(over, '2026-11-30')).toBe('2026-11-30');
  // With no open day left, the choice falls back to the first day; a plan without days has none to
  // offer.
  expect(defaultSelectedDate(over.slice(0, 1))).toBe('2026-11-30');
  expect(defaultSelectedDate(await date(undefined))).toBeNull();
});
