import { renderHook } from '@testing-library/react-native';

import { ENTRIES, isbnOf } from '../../../service/catalogue/books';
import { scanningFamily } from '../../../tests/support/scan-visit';
import { type BatchPlace } from '../places/batch-place';
import { useCodes } from './use-codes';

const family = scanningFamily();
const isbn = isbnOf(ENTRIES.find(({ key }) => key === 'thunder')!);
const place: BatchPlace = { id: 'b', name: 'B', kind: 'home', thumb: null };

test.each([
  ['another place was chosen', { place }],
  ['another page was open', { active: true }],
])('a book that lies there all the time counts once, also after %s', async (_, change) => {
  const { visit } = await family.open({ mode: 'inventory' });
  const before = { active: false, capture: 'barcode' as const, place: null };
  const { result, rerender } = renderHook(
    ({ active, ...state }: { active: boolean } & Parameters<typeof useCodes>[2]) =>
      useCodes(visit, active, state),
    { initialProps: before },
  );
  const read = async () => {
    result.current(isbn, 'ean13');
    await Promise.all(visit.underWay);
    await visit.chain;
  };
  await read();
  visit.code.locked = false;
  visit.code.last!.at -= 60_000;
  rerender({ ...before, ...change });
  await read();
  expect(visit.get().scanned).toBe(1);
});
