/*
 * Checks that the ownership question disappears once the cached permissions deny changes to the
 * inventory.
 */
import { act, render, screen } from '@testing-library/react-native';

import { setCachedPerms } from '@/api/access';
import { resetLocalData } from '@/store/db';
import { currentStrings } from '@/strings';

import { OwnershipChoice } from './isbn-parts';

test('only who may change the shelf is asked what the family has of a set', async () => {
  await resetLocalData();
  const { setIsbn: t } = currentStrings();
  render(<OwnershipChoice value="all" onlyThis="One" disabled={false} onChange={() => {}} />);
  await screen.findByText(t.haveAll);
  // The permission changes while the component is mounted, so it must re-render by itself, without
  // new props.
  await act(() => setCachedPerms({ inventory: false }));
  expect(screen.queryByText(t.haveAll)).toBeNull();
});
