/*
 * Plays a service that loses its data and goes on from an older copy, then looks up a phone's
 * cursor from the lost data in that copy.
 */
import { openDatabase } from './database';
import { currentRev, knownUpTo, leaveGap, nextRev, ROWS_SCHEMA } from './rows';

test('a copy that was made soon after a restart is found to be older than what phones have seen', () => {
  const databases = [openDatabase(':memory:'), openDatabase(':memory:')];
  const startAt = (minute: number, db: (typeof databases)[0]) =>
    leaveGap({ db, now: () => Date.UTC(2026, 2, 2, 10, minute) });
  for (const db of databases) {
    db.script(ROWS_SCHEMA);
    startAt(0, db);
    startAt(1, db);
  }
  const [lost, copy] = databases;
  const copied = currentRev(copy);
  startAt(2, lost);
  const seen = nextRev(lost);
  startAt(3, copy);
  for (let change = 0; change < 5; change += 1) nextRev(copy);
  // In milliseconds from minute 0, `seen` is 120,001. The copy's last gap runs from 60,000 to
  // 180,000, so the cursor falls back to 60,000.
  expect(knownUpTo(copy, seen)).toBe(copied);
  for (const db of databases) db.close();
});
