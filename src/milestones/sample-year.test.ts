/*
 * Compares the badges that `loadMilestones` gives each child of the sample family with a plain
 * recount of the same logs. The family is signed in and synced into an empty database first; then
 * one query reduces each log to four values, from which `byHand` derives the expected ids. Both
 * lists are sorted, since only their content matters.
 */
import { listChildren } from '@/store/children';
import { getDb, resetLocalData } from '@/store/db';
import { syncFresh } from '@/sync';

import { signIn } from '../../tests/support/sign-in';
import { serviceForTest } from '../../tests/support/service';
import { TIERS } from './badge';
import { loadMilestones } from './milestones';

interface Log {
  book: string;
  day: string;
  logged: string;
  /** 1 if the log notes no page, or one of the last ones. */
  whole: number;
}

const reached = (key: keyof typeof TIERS, most: number) =>
  TIERS[key].filter((tier) => tier <= most).map((tier) => `${key}-${tier}`);

const dayAfter = (day: string) => {
  const next = new Date(`${day}T12:00:00Z`);
  next.setUTCDate(next.getUTCDate() + 1);
  return next.toISOString().slice(0, 10);
};

/**
 * The 15th exists in every month. From the 31st of January, adding a month would overflow into
 * March.
 */
const monthAfter = (month: string) => {
  const next = new Date(`${month}-15T12:00:00Z`);
  next.setUTCMonth(next.getUTCMonth() + 1);
  return next.toISOString().slice(0, 7);
};

/** The length of the longest run of days or months, counted from each of them in turn. */
function longest(marks: Set<string>, next: (mark: string) => string): number {
  // A start in the middle of a run gives a shorter length, so the maximum is the full run.
  const runs = [...marks].map((start) => {
    let length = 1;
    for (let at = next(start); marks.has(at); at = next(at)) length += 1;
    return length;
  });
  // The 0 covers a child without marks, where `Math.max` of nothing would be negative infinity.
  return Math.max(0, ...runs);
}

/** The badges that these readings earn, counted in the simplest way. */
function byHand(logs: Log[]): string[] {
  const books = new Set(logs.map(({ book }) => book));
  // A reading of 04-18 counts for the streak if it is logged by 04-19; the other badges take late
  // ones too.
  const onTime = logs.filter(({ day, logged }) => logged <= dayAfter(day));
  return [
    ...reached('count', logs.length),
    ...reached('books', books.size),
    ...reached('streak', longest(new Set(onTime.map(({ day }) => day)), dayAfter)),
    ...reached('months', longest(new Set(logs.map(({ day }) => day.slice(0, 7))), monthAfter)),
    ...[...books].flatMap((book) =>
      reached('reread', logs.filter((log) => log.book === book && log.whole).length).map(
        (id) => `${id}:${book}`,
      ),
    ),
  ].sort();
}

test('the sample family has exactly the badges that its log is good for', async () => {
  await resetLocalData();
  const service = await serviceForTest({ sample: true });
  await signIn(service);
  await syncFresh();
  const db = await getDb();
  for (const { id, name } of await listChildren()) {
    const logs = await db.getAll<Log>(
      `SELECT book_id AS book, substr(read_at, 1, 10) AS day, substr(logged_at, 1, 10) AS logged,
         page_no IS NULL OR finished = 1 OR page_no + 10 >= pages AS whole
       FROM reading_logs JOIN books ON books.id = book_id WHERE child_id = ? AND deleted = 0`,
      [id],
    );
    const { series, reread } = await loadMilestones(id);
    // `byHand` doesn't recount plans, so that series is left out.
    const earned = [...series, reread]
      .filter(({ key }) => key !== 'plan')
      .flatMap((one) => one.earned.map((badge) => badge.id));
    expect([name, earned.sort()]).toEqual([name, byHand(logs)]);
    // Two empty lists would be equal too, so this makes sure that there was something to compare.
    expect(earned.length).toBeGreaterThan(3);
  }
  await service.close();
});
