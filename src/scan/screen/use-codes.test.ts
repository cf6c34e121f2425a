import { act, renderHook } from '@testing-library/react-native';

import { useSignal } from '@/lib/signal';

import { ENTRIES, isbnOf } from '../../../service/catalogue/books';
import { scanningFamily } from '../../../tests/support/scan-visit';
import { type BatchPlace } from '../places/batch-place';
import { useCodes } from './use-codes';

const family = scanningFamily();
const isbn = isbnOf(ENTRIES.find(({ key }) => key === 'thunder')!);
const place: BatchPlace = { id: 'b', name: 'B', kind: 'home', thumb: null };

/** Opens the page to stock the shelf, with one book before the camera. */
async function stocking() {
  const { visit } = await family.open({ mode: 'inventory' });
  const { result, rerender } = renderHook(
    ({ active }: { active: boolean }) => useCodes(visit, active, useSignal(visit.state).capture),
    { initialProps: { active: true } },
  );
  const read = async () => {
    await act(async () => {
      result.current(isbn, 'ean13');
      await Promise.all(visit.underWay);
      await visit.chain;
    });
  };
  const passMinute = () => {
    visit.code.locked = false;
    visit.code.last!.at -= 60_000;
  };
  return { visit, rerender, read, passMinute };
}

test('a book that lies there all the time counts once, also after another page was open', async () => {
  const { visit, rerender, read, passMinute } = await stocking();
  await read();
  rerender({ active: false });
  passMinute();
  rerender({ active: true });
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
  if (stays) await read();
  act(() => visit.put({ spotLayer: null, place }));
  await read();
  expect(visit.get().scanned).toBe(scanned);
});
