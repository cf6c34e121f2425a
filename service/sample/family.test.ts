/*
 * Checks the sample family that a service can start with: that it isn't written by halves, that
 * its dates and pages are possible, and that it can speak English. Each test starts a service of
 * its own and reads the database directly. Apart from the first, they close it before they expect
 * anything, so that a failure leaves no service open.
 */
import { localTime } from '../core/service';
import { testService } from '../test-client';
import { addSampleFamily } from './family';

test('a first start that is cut short leaves no half of the sample family', async () => {
  const { service, close } = await testService();
  const count = (rows: string) => service.db.all(`SELECT 1 FROM ${rows}`).length;
  // Not awaited yet, so it has only run up to its first pause. Users written by then would be left
  // without the rest if the start ended here.
  const adding = addSampleFamily(service);
  expect(count('users')).toBe(0);
  await adding;
  expect(count(`rows WHERE tab = 'book_locations'`)).toBeGreaterThan(10);
  await close();
});

test('no wish waits for an answer, which the first page would ask for instead of leading to the books', async () => {
  const { service, close } = await testService({ sample: true });
  // `IS` gives 1 or 0 even for a missing status. Without any wishes the sum would be NULL, not 0,
  // so an empty list fails too.
  const waiting = service.db.get(
    `SELECT SUM(data ->> 'review_status' IS 'pending') wishes FROM rows WHERE tab = 'wishlist'`,
  );
  await close();
  expect(waiting).toEqual({ wishes: 0 });
});

test('no reading ended on a page that its book does not have', async () => {
  const { service, close } = await testService({ sample: true });
  // A book without a page count gives NULL, which the filter below reports like a page that isn't
  // there.
  const ends = service.db.all<{ isThere: number }>(
    `SELECT data ->> 'page_no' <= books.pages isThere FROM rows JOIN books ON books.id = data ->> 'book_id'
     WHERE tab = 'reading_logs' AND data ->> 'page_no' > 0`,
  );
  await close();
  expect(ends.length).toBeGreaterThan(10);
  expect(ends.filter(({ isThere }) => !isThere)).toEqual([]);
});

test.each([5, 12])('at %s o’clock, nothing has been read that is still to come', async (hour) => {
  // Months count from 0, so this is a day in March.
  const now = () => new Date(2026, 2, 2, hour).getTime();
  const { service, close } = await testService({ sample: true, now });
  // The inner `MAX` takes the later of the two times of a reading, the outer one the latest of all
  // readings. They are compared with `localTime` as text.
  const last = service.db.get(
    `SELECT MAX(MAX(data ->> 'read_at', data ->> 'logged_at')) <= ? isPast FROM rows
     WHERE tab = 'reading_logs'`,
    localTime(now()),
  );
  await close();
  expect(last).toEqual({ isPast: 1 });
});

test('the family can speak English, and then neither writes nor reads Chinese', async () => {
  const { service, close } = await testService({ sample: true, sampleLang: 'en' });
  const written = [
    'SELECT display_name FROM users',
    'SELECT name FROM families',
    'SELECT relation FROM members',
    'SELECT data FROM user_reports',
    // Words have both languages beside them, focuses are stored in Chinese, and plans name books.
    `SELECT data FROM rows WHERE family_id = (SELECT id FROM families)
       AND tab NOT IN ('family_vocab', 'goals', 'plans')`,
    // All that it has read, planned, listed and wished for.
    `SELECT title FROM rows JOIN books ON instr(data, books.id)
     WHERE rows.family_id = (SELECT id FROM families) AND tab != 'family_books'`,
    // The first screen of the shelf.
    `SELECT title FROM rows JOIN books ON books.id = data ->> 'book_id'
     WHERE tab = 'family_books' AND NOT deleted ORDER BY data ->> 'created_at' DESC LIMIT 12`,
  ].map((texts) => service.db.all(texts));
  await close();
  // A query that finds nothing would contain no Chinese either, so each has to return something.
  expect(written.map((texts) => texts.length > 0)).not.toContain(false);
  // Matches from a Chinese character to the next quotation mark or backslash, so a failure shows
  // the texts themselves. Without a match the result is null.
  expect(JSON.stringify(written).match(/\p{Script=Han}[^"\\]*/gu)).toBeNull();
});
