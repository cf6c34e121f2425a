/*
 * Checks the way from a scan, a photo or a typed title through the check-in sheet to the rows in
 * `reading_logs`. Two tables cover the plain functions for minutes and labels. The other tests run
 * on a family with its own service: they bring up a sheet, mostly submit it with `stay`, and then
 * look at the rows, the banner and the state of the visit. Tests that change the clock, the
 * database or the connection have to put it back themselves.
 */
import { yesterday } from '@/lib/day';
import { resolveScannedIsbn } from '@/jobs/scanned-isbn';
import { getDb } from '@/store/db';
import { findBookByIsbn } from '@/store/scanned-books';
import { strings } from '@/strings';
import { syncFresh } from '@/sync';

import { updateBook } from '../../../service/books/catalogue';
import { ENTRIES, idOf, isbnOf } from '../../../service/catalogue/books';
import { setClock } from '../../../tests/support/clock';
import { coverPhoto } from '../../../tests/support/photos';
import { rowsOf } from '../../../tests/support/rows';
import { scanningFamily, type ScanVisit } from '../../../tests/support/scan-visit';
import { mayOnlyLog } from '../../../tests/support/sign-in';
import { typeTitle, typeTitleInHand } from '../barcode/unknown-scan';
import { startNotThis } from '../correct/not-this';
import { chooseSameIsbn } from '../correct/same-isbn';
import { submitTitle } from '../correct/typed-title';
import { openShot } from '../screen/open-shot';
import { pickMatch } from '../shots/confirm';
import { openSheet } from '../visit/sheets';
import { readingLabel } from './checkin-sheet';
import { patchForm } from './find-volume';
import { minutesEach, submitCheckin } from './submit-checkin';

// Jest lifts this call above the imports, so the factory can't use an imported name and loads the
// test router itself.
jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));

/**
 * The key has to be in `ENTRIES` and its entry has to have an ISBN; the two assertions only tell
 * the compiler so.
 */
const isbn = (key: string) => isbnOf(ENTRIES.find((entry) => entry.key === key)!)!;
/**
 * Rows that are marked as deleted don't count.
 */
const logs = () => rowsOf<{ book_id: string; duration_min: number }>('reading_logs', 'deleted = 0');

const family = scanningFamily();
/**
 * Opened anew before each test. The tables below can't hold it, as they are built before it is
 * set; their functions get it as an argument.
 */
let open: ScanVisit;
beforeEach(async () => {
  open = await family.open({ mode: 'checkin' });
});

// 20 / 3 is 6.67 and becomes 7, so the shares may add up to more than was entered, here 21. A
// single volume keeps its minutes, and an unknown time stays null.
test.each([
  [20, 3, 7],
  [5, 6, 1],
  [2, 3, 1],
  [10, 1, 10],
  [null, 3, null],
])('%s minutes for %i volumes are %s for each', (minutes, volumes, each) => {
  expect(minutesEach(minutes, volumes)).toBe(each);
});

// The third row is the one that needs `readCount`: the book is new on the shelf, but has 12
// readings, so it gets the ordinary label with 13.
test.each([
  ['new', true, true, 0, 'New book · 1st reading'],
  ['on the shelf, never read', false, true, 0, 'On the shelf · reading #1'],
  ['back after twelve readings', true, true, 12, 'On the shelf · reading #13'],
  ['read elsewhere', false, false, 0, 'Reading #1'],
])('a book that is %s', (_, isNew, isHome, readCount, label) => {
  expect(readingLabel({ isNew, isHome, readCount }, strings('en').scan)).toBe(label);
});

test('a reading that cannot be written is told, and the sheet comes back with its values', async () => {
  const { visit, scan } = await family.open({ mode: 'checkin', date: yesterday() });
  await scan(isbn('thunder'));
  patchForm(visit, { duration: 25, mode: 'solo' });
  const db = await getDb();
  // The trigger makes each insert fail inside the transaction of `writeLogs`, and its message is
  // what the banner has to repeat.
  await db.run(`CREATE TEMP TRIGGER full BEFORE INSERT ON reading_logs
    BEGIN SELECT RAISE(ABORT, 'nothing was written'); END`);
  await submitCheckin(visit, 'stay', false);
  expect(visit.get().banner?.text).toContain('nothing was written');
  expect(visit.get()).toMatchObject({ form: { duration: 25, mode: 'solo' } });
  // The sheet was closed before the write and is opened again with the same book; the form was
  // never emptied.
  expect(visit.get().sheets.checkin?.book.id).toBe(idOf('thunder'));

  // The sheet that came back is submitted as it is. It still carries its day, so the reading lands
  // on yesterday.
  await db.run('DROP TRIGGER full');
  await submitCheckin(visit, 'stay', false);
  expect(await logs()).toMatchObject([
    { book_id: idOf('thunder'), duration_min: 25, read_at: expect.stringContaining(yesterday()) },
  ]);
});

// The typed book starts with an id of its own, and the first sync gives it another. The open sheet
// has to follow.
test('a book is logged under the id and the name that it got while its sheet was open', async () => {
  const { visit } = open;
  openSheet(visit, 'naming', { shotId: null, placeholderId: null, excluded: [] });
  await submitTitle(visit, 'A book of our own');
  const made = visit.get().sheets.checkin!.book.id;
  await syncFresh();
  const known = visit.get().sheets.checkin!.book.id;
  expect(known).not.toBe(made);
  // This name changes on the service only after the sheet has opened. The banner can show it
  // because `submitCheckin` reads the book from the store again.
  updateBook(family.service.service.db, known, { title: 'Owls' });
  await syncFresh();
  await submitCheckin(visit, 'stay', false);
  expect(visit.get().banner?.text).toBe(strings('zh').scan.logged('Owls'));
  expect(await logs()).toMatchObject([{ book_id: known }]);
  // The set has just the new id; the earlier one isn't left beside it.
  expect([...visit.get().logged]).toEqual([known]);
});

// The readings at 20:00 and 20:20 and the sheet at 20:40 are 20 minutes apart, within the pause of
// 30, so all three belong to the earlier day. The sheet for `ducks` stays open overnight and keeps
// that day. The next two are opened after the pause and log for the new day.
test('a page that was opened for yesterday logs for today the next evening, but for its open sheet', async () => {
  const [yesterdays, day, tomorrow] = ['2026-03-01', '2026-03-02', '2026-03-03'];
  setClock(`${day}T20:00`);
  try {
    const { visit, scan } = await family.open({ mode: 'checkin', date: yesterdays });
    const log = async (key: string) => {
      // For `ducks` the sheet is open already; another scan would not test the one that was left
      // open.
      if (!visit.get().sheets.checkin) await scan(isbn(key));
      await submitCheckin(visit, 'stay', false);
    };
    await log('thunder');
    setClock(`${day}T20:20`);
    await log('moss');
    setClock(`${day}T20:40`);
    await scan(isbn('ducks'));
    setClock(`${tomorrow}T20:00`);
    for (const key of ['ducks', 'baleine', 'lamps']) await log(key);
    const days = (await rowsOf<{ read_at: string }>('reading_logs')).map(({ read_at }) =>
      read_at.slice(0, 10),
    );
    expect(days.sort()).toEqual([yesterdays, yesterdays, yesterdays, tomorrow, tomorrow]);
    // One notice for two readings: the first that goes to the new day ends the backfill, so the
    // second has nothing to tell.
    expect(visit.waitingNotices).toMatchObject([{ text: strings('zh').scan.backfillFor(3, 3) }]);
  } finally {
    // Runs on failure too, or the following tests would keep the clock of this one.
    jest.useRealTimers();
  }
});

describe('who may only log readings', () => {
  const code = '9799900000018';
  const thunder = idOf('thunder');
  // The matches can be read only after `openShot`, which brings up their sheet.
  const pick = async ({ visit }: ScanVisit) => {
    openShot(visit, visit.get().shots[0]!);
    await pickMatch(visit, visit.get().sheets.matches!.candidates[0]!);
  };

  // Each row has a way to find a book and the id that it must lead to, or null where the id isn't
  // known beforehand.
  test.each<[string, string | null, (open: ScanVisit) => Promise<void>]>([
    ['a barcode', thunder, ({ scan }) => scan(isbn('thunder'))],
    [
      'one of several books with its number',
      thunder,
      async ({ visit, scan }) => {
        // Two books now share the number, so the scan asks which one is meant before there is a
        // check-in sheet.
        const { db } = family.service.service;
        db.run('UPDATE books SET printed_isbn = ? WHERE id IN (?, ?)', code, thunder, idOf('moss'));
        await scan(code);
        const { candidates } = visit.get().sheets.sameIsbn!;
        await chooseSameIsbn(
          visit,
          candidates.find(({ id }) => id === thunder)!,
        );
      },
    ],
    ['a cover', thunder, (open) => open.shoot(coverPhoto('thunder')).then(() => pick(open))],
    [
      'a typed title',
      null,
      async ({ visit }) => {
        typeTitle(visit);
        await submitTitle(visit, 'A book of our own');
      },
    ],
    [
      'a barcode without a connection',
      null,
      async ({ scan }) => {
        // Every request to the service fails from here until the test sets `between` back to null.
        family.service.between = () => Promise.reject(new Error('offline'));
        await scan(code);
      },
    ],
  ])('do so by %s, and leave the shelf alone', async (_, bookId, find) => {
    // Comes before the find, because finding a book must not put it on the shelf either.
    await mayOnlyLog(family.service);
    const { visit } = open;
    await find(open);
    const found = visit.get().sheets.checkin!.book.id;
    // Without an expected id this compares the id with itself; the row that is checked after the
    // sync does the work then.
    expect(found).toBe(bookId ?? found);
    expect(await rowsOf('family_books')).toEqual([]);
    await submitCheckin(visit, 'stay', false);
    family.service.between = null;
    await syncFresh();
    // The sync may have replaced the id, so the one from the sheet is looked up through `idNow`.
    expect(await logs()).toMatchObject([{ book_id: visit.idNow(found), dirty: 0 }]);
    expect(await rowsOf('family_books')).toEqual([]);
  });

  test.each(['elsewhere', 'at home'])(
    'and hear of no book that they would have added by its title: it is %s',
    async (where) => {
      // Has to run before the rights are cut down to logging.
      if (where === 'at home') await resolveScannedIsbn(code);
      await mayOnlyLog(family.service);
      const { visit, scan } = open;
      await scan(code);
      await submitCheckin(visit, 'stay', false);
      typeTitleInHand(visit, code);
      await submitTitle(visit, 'A book of our own');
      expect(await findBookByIsbn(code)).toMatchObject({ title: 'A book of our own' });
      // The title has been saved, but the visit neither counts a book nor names a last one.
      expect(visit.get()).toMatchObject({ scanned: 0, last: null });
    },
  );

  test('and hear of none that they would have taken off, when it was another one', async () => {
    await mayOnlyLog(family.service);
    const { visit, scan } = open;
    await scan(isbn('thunder'));
    const notThis = {
      bookId: thunder,
      isbn: isbn('thunder'),
      mode: 'checkin',
      draftId: null,
    } as const;
    // The book is given as one that wasn't new. The correction opens all the same, and `last`
    // stays null.
    await startNotThis(visit, notThis, { taken: { bookId: thunder, wasNew: false }, place: null });
    expect(visit.get()).toMatchObject({ notThis, last: null });
  });
});
