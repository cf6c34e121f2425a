/*
 * Tests the hook that takes codes from the camera, on real visits of a test family. The first
 * tests check that a book left under the camera is not counted again after a pause, by moving the
 * time of its last sighting back. The others play films, lists of the codes that are read picture
 * by picture, and compare what was handled with what a person would expect. Both ways wait for the
 * visit's work after each reading, because the counts change asynchronously.
 */
import { act, renderHook } from '@testing-library/react-native';
import { Alert, AppState } from 'react-native';

import { type ScanMode } from '@/jobs/scan-drafts';
import { useSignal } from '@/lib/signal';
import { currentStrings } from '@/strings';

import { ENTRIES, isbnOf } from '../../../service/catalogue/books';
import { setClock } from '../../../tests/support/clock';
import { scanningFamily } from '../../../tests/support/scan-visit';
import { type BatchPlace } from '../places/batch-place';
import { useCodes } from './use-codes';

const family = scanningFamily();
const [isbn, other] = ['thunder', 'moss'].map((key) =>
  isbnOf(ENTRIES.find((entry) => entry.key === key)!),
) as [string, string];
/**
 * Another spot to put books on; the tests need no more than that it differs from the one before.
 */
const place: BatchPlace = { id: 'b', name: 'B', kind: 'home', thumb: null };

/** Opens the page to stock the shelf, with one book before the camera. */
async function stocking() {
  const { visit } = await family.open({ mode: 'inventory' });
  const { result, rerender } = renderHook(
    ({ active }: { active: boolean }) => useCodes(visit, active, useSignal(visit.state).capture),
    { initialProps: { active: true } },
  );
  // Waits for the work under way and then for the chain, so that `scanned` is settled when a test
  // looks at it.
  const read = async () => {
    await act(async () => {
      result.current(isbn, 'ean13');
      await Promise.all(visit.underWay);
      await visit.chain;
    });
  };
  // Ages the newest sighting instead of moving the clock. A reading must have come before, or
  // `handled` has no first entry.
  const passMinute = () => {
    visit.code.locked = false;
    visit.code.handled[0]!.at -= 60_000;
  };
  return { visit, rerender, read, passMinute };
}

// Three readings, parted by a page that was covered and by a return of the app, must still give a
// count of 1.
test('a book that lies there all the time counts once, also after another page was open or the phone locked', async () => {
  const listen = jest.spyOn(AppState, 'addEventListener');
  const { visit, rerender, read, passMinute } = await stocking();
  await read();
  // Turning `active` off and on runs the hook's effect again, which renews the sighting.
  rerender({ active: false });
  passMinute();
  rerender({ active: true });
  await read();
  passMinute();
  // Calls the listener that was added last, as AppState does when the app comes to the front.
  act(() => listen.mock.lastCall![1]('active'));
  await read();
  expect(visit.get().scanned).toBe(1);
});

test.each([
  ['lies there still', true, 1],
  ['is shown again', false, 2],
])('once another spot is chosen, the last book that %s', async (_, stays, scanned) => {
  const { visit, read, passMinute } = await stocking();
  await read();
  passMinute();
  act(() => visit.put({ spotLayer: { shelfId: place.id } }));
  // A reading while the layer is open shows that the book never left, so the count stays 1.
  // Without it a minute passes unseen, and the same code counts as a second scan.
  if (stays) await read();
  act(() => visit.put({ spotLayer: null, place }));
  await read();
  expect(visit.get().scanned).toBe(scanned);
});

describe('a book that carries more codes than its ISBN', () => {
  const [price, sticker] = ['1920079012003', '4006381333931'];
  /** What the camera reads in a second, in each of its pictures. */
  const both = [[isbn, sticker]];
  // The pictures of a second are repeated until it is full. Here the ISBN comes at 0, 250, 500 and
  // 750 ms and the sticker at 125, 375, 625 and 875 ms, never both in one picture.
  const inTurn = [[isbn], [sticker]];
  const times = (seconds: number, second: string[][]) =>
    Array.from({ length: seconds }, () => second);

  test.each<[string, string[][][], string[]]>([
    ['a Japanese one', times(8, [[price, isbn], [price], [isbn]]), [isbn]],
    ['with a sticker', times(8, both), [isbn]],
    ['with a sticker that is read in turn with the ISBN', times(8, inTurn), [isbn]],
    [
      'with a sticker that a slow phone reads in turn with the ISBN',
      times(8, [[isbn], [], [], [sticker], [], []]),
      [isbn],
    ],
    ['with a sticker that comes into view first', [[[sticker]], ...times(7, inTurn)], [isbn]],
    [
      'of which only the sticker stays in view',
      [...times(2, inTurn), ...times(8, [[sticker]])],
      [isbn],
    ],
    [
      'followed by another one with the same sticker',
      [...times(4, both), ...times(4, [[sticker, other]])],
      [isbn, other],
    ],
    ['beside another one', times(10, [[isbn, other], [other], [isbn]]), [isbn, other]],
    [
      'that is shown again on purpose',
      [...times(4, both), ...times(3, [[]]), ...times(4, both)],
      [isbn, isbn],
    ],
    ['that has only a sticker', times(4, [[sticker]]), [currentStrings().scan.notBookTitle]],
    [
      'on a pile, above one that has only a sticker',
      [...times(2, [[isbn]]), ...times(4, [[sticker]])],
      [isbn, currentStrings().scan.notBookTitle],
    ],
  ])('%s', async (_, seconds, expected) => {
    // Stocking takes the book at once and checking in opens a sheet, yet the same codes must be
    // passed over in both.
    expect(await film('inventory', seconds)).toEqual(expected);
    expect(await film('checkin', seconds)).toEqual(expected);
  });

  /** Returns the barcodes that were handled, and the questions that were asked. */
  async function film(mode: ScanMode, seconds: string[][][]): Promise<string[]> {
    const { visit } = await family.open({ mode });
    const { result } = renderHook(() => useCodes(visit, true, 'barcode'));
    const handled: string[] = [];
    // Pressing the first button answers the question at once, so that the film can go on.
    jest.spyOn(Alert, 'alert').mockImplementation((title, __, buttons) => {
      handled.push(title);
      buttons![0]!.onPress!();
    });
    let { last } = visit.get();
    visit.state.subscribe(() => {
      const now = visit.get();
      // Compares the object and not the ISBN, so a book that is taken twice is listed twice.
      if (now.last && now.last !== last) handled.push(now.last.isbn!);
      ({ last } = now);
      if (!now.sheets.checkin) return;
      handled.push(now.sheets.checkin.scanIsbn!);
      // The reading is logged at once.
      visit.put({ sheets: { ...now.sheets, checkin: null } });
    });
    setClock('2024-05-01 10:00');
    const start = Date.now();
    for (const [second, pictures] of seconds.entries()) {
      // Eight pictures a second, 125 ms apart: the picture at 250 ms of second 2 is read at
      // `start` + 2250.
      for (let at = 0; at < 1000; at += 125) {
        jest.setSystemTime(start + second * 1000 + at);
        // A lock left from the picture before must not decide what this one gives.
        visit.code.locked = false;
        for (const code of pictures[(at / 125) % pictures.length]!) result.current(code, 'ean13');
        await act(() => Promise.all(visit.underWay));
        await visit.chain;
      }
    }
    return handled;
  }
});
