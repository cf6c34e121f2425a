/*
 * Runs completeSets against a test service with the clock set by hand, and counts both the
 * requests for volumes and the notices that stored data has changed.
 */
import { tellLocalScopeWiped } from '@/lib/scope';
import { subscribeLocalData } from '@/store/db';
import { countCatalogVolumes } from '@/store/sets';

import { ENTRIES, idOf } from '../../../service/catalogue/books';
import { setClock } from '../../../tests/support/clock';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { completeSets } from './complete-sets';

test('boxes that the family has in part are asked for once a week, and wake the shelf once', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const boxes = ENTRIES.filter(({ kind }) => kind === 'set').map(({ key }) => idOf(key));
  const heard = jest.fn();
  subscribeLocalData(heard);
  // The second call must add no request, since the first has marked the boxes as asked.
  const start = async () => {
    // As after a restart, what was only in memory is gone, and what was stored is still there.
    tellLocalScopeWiped();
    service.heard = [];
    await completeSets(boxes);
    await completeSets(boxes);
    await new Promise((resolve) => setTimeout(resolve, 5));
    return service.heard.filter((request) => request.endsWith('/volumes')).length;
  };
  setClock('2026-06-01T08:00:00');
  // With a single box, one notice wouldn't show that the answers are stored together.
  expect(boxes.length).toBeGreaterThan(1);
  expect(await start()).toBe(boxes.length);
  expect(heard).toHaveBeenCalledTimes(1);
  expect((await countCatalogVolumes()).size).toBe(boxes.length);

  // Four days on, the stored answers still hold; after eight, they are past their seven days.
  setClock('2026-06-05T08:00:00');
  expect(await start()).toBe(0);
  setClock('2026-06-09T08:00:00');
  expect(await start()).toBe(boxes.length);
  await service.close();
});
