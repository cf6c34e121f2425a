/*
 * Runs `writeReading` against the local database to pin down which log a reading lands in and that
 * a failed write leaves no trace. The tests vary one shared reading, and each starts from emptied
 * data with a single book.
 */
import { getDb, resetLocalData } from '@/store/db';

import { insert, insertBooks, rowsOf } from '../../../../tests/support/rows';
import { type FinishedReading, writeReading } from './write-reading';

/**
 * From 22:59 to 23:11 is 12 minutes. The note has text, so a write also adds a family note unless
 * a test blanks it.
 */
const reading: FinishedReading = {
  bookId: 'b',
  logId: null,
  childId: 'mia',
  startedAt: new Date('2026-03-02T22:59:00').getTime(),
  finishedAt: new Date('2026-03-02T23:11:00').getTime(),
  minutes: 12,
  page: 7,
  mode: 'together',
  finished: false,
  feeling: { reaction: null, tags: [] },
  note: { body: 'Ask about the moon', childId: null, share: false },
};

beforeEach(async () => {
  // Has to come before the insert, or it would wipe the book again.
  await resetLocalData();
  await insertBooks({ id: 'b' });
});

test('a check-in is completed, and a reading without one gets its own log', async () => {
  // 20:00 is 2 hours 59 minutes before the start, still near enough to be this reading's check-in.
  // Its child `ben` gives way to `mia`.
  await insert('reading_logs', {
    id: 'checked',
    book_id: 'b',
    child_id: 'ben',
    read_at: '2026-03-02 20:00:00',
  });
  const feeling = { reaction: 'loved' as const, tags: ['art'] };
  await writeReading({ ...reading, logId: 'checked', finished: true, feeling });
  // The blank note adds no family note, so the single one found below comes from the first call.
  await writeReading({ ...reading, note: { ...reading.note, body: ' ' } });
  expect(await rowsOf('reading_logs')).toMatchObject([
    { id: 'checked', child_id: 'mia', duration_min: 12, finished: 1, reaction: 'loved' },
    { child_id: 'mia', page_no: 7, mode: 'together', note: 'coread', reaction: null },
  ]);
  expect(await rowsOf('family_notes')).toMatchObject([{ private: null, child_id: null }]);
});

// The first check-in is almost 27 hours older than the start. The second is only a minute older,
// so nothing but its deletion can rule it out.
test.each([
  ['that begins the next evening', { read_at: '2026-03-01 20:00:00' }],
  ['whose check-in was deleted', { read_at: '2026-03-02 22:58:00', deleted: 1 }],
])('a reading %s gets a log of its own', async (_, checkIn) => {
  await insert('reading_logs', { id: 'checked', book_id: 'b', ...checkIn });
  const id = await writeReading({ ...reading, logId: 'checked' });
  expect(await rowsOf('reading_logs')).toMatchObject([
    { id: 'checked', duration_min: null },
    { id, duration_min: 12, read_at: '2026-03-02 23:11:00' },
  ]);
});

test('a failure leaves nothing behind that the next try would double', async () => {
  const db = await getDb();
  // SQLite's `FAIL` keeps what was changed before it. The note is inserted ahead of the log, so
  // only the rollback of the transaction can remove it.
  await db.run(
    `CREATE TRIGGER full BEFORE INSERT ON reading_logs BEGIN SELECT RAISE(FAIL, 'full'); END`,
  );
  await expect(writeReading(reading)).rejects.toThrow();
  await db.run(`DROP TRIGGER full`);
  await writeReading(reading);
  expect([(await rowsOf('family_notes')).length, (await rowsOf('reading_logs')).length]).toEqual([
    1, 1,
  ]);
});
