import { moveScopeEpoch } from '@/lib/scope';
import { resetLocalData } from '@/store/db';
import { createLocation, listShelves } from '@/store/locations';

import { deletePlace } from './change-places';

jest.mock('@/ui/questions', () => ({
  isSure: async () => {
    mockMeanwhile();
    return true;
  },
}));
let mockMeanwhile = () => {};

test('a yes that comes after a change of family deletes nothing', async () => {
  await resetLocalData();
  const id = await createLocation('Hall', 'photo');
  const place = { kind: 'home', id, name: 'Hall', label: 'Hall', count: 0 } as const;
  mockMeanwhile = moveScopeEpoch;
  await expect(deletePlace(place)).rejects.toThrow('superseded');
  expect(await listShelves()).toHaveLength(1);
  mockMeanwhile = () => {};
  expect(await deletePlace(place)).toBe(true);
  expect(await listShelves()).toHaveLength(0);
});
