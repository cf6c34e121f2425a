import { yesterday } from '@/lib/day';
import { getDb } from '@/store/db';
import { strings } from '@/strings';
import { syncFresh } from '@/sync';

import { ENTRIES, idOf, isbnOf } from '../../../service/catalogue/books';
import { rowsOf } from '../../../tests/support/rows';
import { scanningFamily, type ScanVisit } from '../../../tests/support/scan-visit';
import { submitTitle } from '../correct/typed-title';
import { openSheet } from '../visit/sheets';
import { readingLabel } from './checkin-sheet';
import { patchForm } from './find-volume';
import { minutesEach, submitCheckin } from './submit-checkin';

jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));

const isbn = (key: string) => isbnOf(ENTRIES.find((entry) => entry.key === key)!)!;
const logs = () => rowsOf<{ book_id: string; duration_min: number }>('reading_logs', 'deleted = 0');

const family = scanningFamily();
let open: ScanVisit;
beforeEach(async () => {
  open = await family.open({ mode: 'checkin' });
});

test.each([
  [20, 3, 7],
  [5, 6, 1],
  [2, 3, 1],
  [10, 1, 10],
  [null, 3, null],
])('%s minutes for %i volumes are %s for each', (minutes, volumes, each) => {
  expect(minutesEach(minutes, volumes)).toBe(each);
});

test.each([
  ['new', true, 0, 'New book · 1st reading'],
  ['on the shelf, never read', false, 0, 'On the shelf · reading #1'],
  ['back after twelve readings', true, 12, 'On the shelf · reading #13'],
])('a book that is %s', (_, isNew, readCount, label) => {
  expect(readingLabel({ isNew, readCount }, strings('en').scan)).toBe(label);
});

test('a reading that cannot be written is told, and the sheet comes back with its values', async () => {
  const { visit, scan } = await family.open({ mode: 'checkin', date: yesterday() });
  await scan(isbn('thunder'));
  patchForm(visit, { duration: 25, mode: 'solo' });
  const db = await getDb();
  await db.run(`CREATE TEMP TRIGGER full BEFORE INSERT ON reading_logs
    BEGIN SELECT RAISE(ABORT, 'the disk is full'); END`);
  await submitCheckin(visit, 'stay', false);
  expect(visit.get().banner?.text).toContain('the disk is full');
  expect(visit.get()).toMatchObject({ form: { duration: 25, mode: 'solo' } });
  expect(visit.get().sheets.checkin?.book.id).toBe(idOf('thunder'));

  await db.run('DROP TRIGGER full');
  await submitCheckin(visit, 'stay', false);
  expect(await logs()).toMatchObject([
    { book_id: idOf('thunder'), duration_min: 25, read_at: expect.stringContaining(yesterday()) },
  ]);
});

test('a typed book is logged under the id that it got while its sheet was open', async () => {
  const { visit } = open;
  openSheet(visit, 'naming', { shotId: null, placeholderId: null, excluded: [] });
  await submitTitle(visit, 'A book of our own');
  const made = visit.get().sheets.checkin!.book.id;
  await syncFresh();
  const known = visit.get().sheets.checkin!.book.id;
  expect(known).not.toBe(made);
  await submitCheckin(visit, 'stay', false);
  expect(await logs()).toMatchObject([{ book_id: known }]);
  expect([...visit.get().logged]).toEqual([known]);
});
