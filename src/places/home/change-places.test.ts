/*
 * Checks that deleting a place is called off when the scope changes while the question is still
 * open.
 */
import { moveScopeEpoch } from '@/lib/scope';
import { resetLocalData } from '@/store/db';
import { createLocation, listShelves } from '@/store/locations';

import { deletePlace } from './change-places';

// Jest moves this above the imports and lets the factory use outer variables only if their names
// start with "mock". The variable is read when a question is asked, after its declaration has run.
jest.mock('@/platform/dialog', () => ({
  ask: async () => {
    mockMeanwhile();
    return 'yes';
  },
}));
let mockMeanwhile = () => {};

test('a yes that comes after a change of family deletes nothing', async () => {
  await resetLocalData();
  const id = await createLocation('Hall', 'photo');
  const place = { kind: 'home', id, name: 'Hall', label: 'Hall', count: 0 } as const;
  mockMeanwhile = moveScopeEpoch;
  expect(await deletePlace(place)).toBe(false);
  expect(await listShelves()).toHaveLength(1);
  mockMeanwhile = () => {};
  expect(await deletePlace(place)).toBe(true);
  expect(await listShelves()).toHaveLength(0);
});
