/*
 * Seeds the demo family into the local database under a fixed clock and reads the tables back. The
 * tests cover how books decide ages, owners and absences, that the readings can be repeated
 * exactly, and how the dates move on when a guest returns. Expected dates and counts follow from
 * the clock and the sample books, so a change to either changes them.
 */
import { getDb, resetLocalData } from '@/store/db';

import { setClock } from '../../../tests/support/clock';
import { rowsOf } from '../../../tests/support/rows';
import { setGuestFlag } from '../guest';
import { refreshDemoDates, seedDemoData } from './index';

const book = (id: string, [min, max]: [number, number], pages?: number) => ({
  id,
  title: id,
  pages,
  insight: { listen_age: { min, max }, abilities: [{ key: 'art', score: 2, evidence: 'Colours' }] },
});
/**
 * The ids count up from 0 within a role, as in `shelf-0`, so the expectations below can name
 * single books.
 */
const some = (role: string, count: number, ages: [number, number], pages?: number) =>
  Array.from({ length: count }, (_, at) => ({ role, book: book(`${role}-${at}`, ages, pages) }));

// The clock is set before seeding because birthdays and readings are counted back from today. The
// guest flag must be on, as refreshing the dates does nothing without it.
beforeEach(async () => {
  setClock('2026-05-01T12:00:00');
  await resetLocalData();
  setGuestFlag(true);
});
afterEach(() => jest.useRealTimers());

test('the children are as old as their books, and a large shelf has lent and lost some', async () => {
  // The girl's books give 9 + 2 = 11 years and the boy's give 2 + 1 = 3. With birthdays three
  // months back, that makes February 2015 and February 2023.
  await seedDemoData([
    ...some('shelf', 19, [8, 10], 40),
    ...some('shelf2', 20, [2, 4]),
    ...some('wish', 1, [6, 8]),
  ]);
  const [girl, boy] = await rowsOf('children');
  expect([girl, boy]).toMatchObject([
    { name: '小满', gender: 'girl', birthday: '2015-02-01' },
    { name: '小树', gender: 'boy', birthday: '2023-02-01' },
  ]);
  // The wished book is for listeners from 6 years, so it goes to the older child, here the girl.
  expect(await rowsOf('wishlist')).toMatchObject([{ child_id: girl!.id }]);
  expect(await rowsOf('goals')).toMatchObject([
    { minutes_per_session: 30, times_per_week: 5 },
    { minutes_per_session: 15 },
  ]);

  const shelf = await rowsOf('family_books');
  // With 19 books the girl keeps all of hers. The boy has 20 and parts with six: 14 stay, one is
  // borrowed and still there, four have left, and the one read outside never gets a row.
  expect(shelf.filter((row) => !row.away_reason)).toHaveLength(19 + 14 + 1);
  expect(shelf.map((row) => row.away_reason).filter(Boolean)).toEqual([
    'returned',
    'returned',
    'given',
    'lost',
  ]);
  expect(await rowsOf('book_locations')).toMatchObject([{ kind: 'lender' }]);
  const alone = await rowsOf('reading_logs', `child_id = '${girl!.id}'`);
  // In the demo, every book has 60 pages or more, and the next one begins once it is finished.
  expect(Math.max(...alone.map((log) => Number(log.page_no)))).toBe(60);
  expect(alone.filter((log) => log.finished).every((log) => log.page_no === 60)).toBe(true);
  const dirty = await (await getDb()).getFirst(`SELECT 1 FROM reading_logs WHERE dirty = 1`);
  expect(dirty).toBeNull();
});

test('the same books on the same day always give the same readings', async () => {
  await seedDemoData(some('shelf', 10, [3, 5]));
  const logs = await rowsOf('reading_logs');
  const brief = logs.map((log) => `${log.read_at} ${log.book_id} ${log.duration_min}`);
  expect(brief).toHaveLength(81);
  expect([...brief.slice(0, 3), ...brief.slice(-3)]).toEqual([
    '2026-01-31 10:42:00 shelf-2 10',
    '2026-01-31 19:16:00 shelf-0 20',
    '2026-02-02 19:38:00 shelf-6 10',
    '2026-04-28 20:50:00 shelf-5 10',
    '2026-04-29 20:05:00 shelf-0 15',
    '2026-04-30 19:50:00 shelf-1 10',
  ]);
  const plan = JSON.parse((await rowsOf('plans'))[0]!.content as string);
  expect(plan.weekly_theme).toBe('这一周多读读「艺术」');
  // A day without a book gives undefined. Five of the seven days have one, as many as the goal's
  // times per week.
  const planned = plan.days.map((day: { books: { book_id: string }[] }) => day.books[0]?.book_id);
  expect(planned).toEqual([
    'shelf-0',
    'shelf-1',
    'shelf-2',
    undefined,
    'shelf-3',
    undefined,
    'shelf-4',
  ]);
});

test('the family has always read yesterday, however often the guest comes back', async () => {
  await seedDemoData(some('shelf', 3, [3, 5]));
  const last = async () => (await rowsOf('reading_logs')).at(-1)!.read_at;
  await refreshDemoDates();
  expect(await last()).toBe('2026-04-30 19:50:00');

  setClock('2026-05-04T08:00:00');
  // Two refreshes at once must move the dates by three days in total, not by three each. The
  // birthday moves along, from 1 to 4 February.
  await Promise.all([refreshDemoDates(), refreshDemoDates()]);
  expect(await last()).toBe('2026-05-03 19:50:00');
  expect(await rowsOf('children')).toMatchObject([{ birthday: '2022-02-04' }]);

  // The last expectation covers two cases: a clock set back to 2 May moves nothing, and neither
  // does a later day once the guest flag is off.
  setClock('2026-05-02T08:00:00');
  await refreshDemoDates();
  setGuestFlag(false);
  setClock('2026-05-09T08:00:00');
  await refreshDemoDates();
  expect(await last()).toBe('2026-05-03 19:50:00');
});
