import { act, renderHook, waitFor } from '@testing-library/react-native';

import { setCachedChildId } from '@/api/access';
import { resetLocalData } from '@/store/db';

import { insert, insertBooks, rowsOf } from '../../../../tests/support/rows';
import { SessionProvider, useSession } from '../session';
import { useClosing } from './use-closing';

jest.mock('expo-router', () => ({
  router: { back: () => {}, dismissTo: () => {} },
  useLocalSearchParams: () => ({ id: 'moon' }),
  useNavigation: () => ({ isFocused: () => true }),
}));

test.each([
  ['stays its own', false, null],
  ['is the family’s where the child says so', true, 0],
])('what a child writes at the end of a reading %s', async (_, shareNote, kept) => {
  await resetLocalData();
  await insertBooks({ id: 'moon' });
  await insert('children', { id: 'mia', name: 'Mia' });
  await setCachedChildId('mia');
  const { result } = renderHook(
    () => ({ closing: useClosing({ addChild: () => {} }), child: useSession().child }),
    { wrapper: SessionProvider },
  );
  await waitFor(() => expect(result.current.child?.id).toBe('mia'));
  act(() => result.current.closing.change({ note: 'Scary', shareNote }));
  act(() => result.current.closing.record());
  await waitFor(async () =>
    expect(await rowsOf('family_notes')).toMatchObject([{ body: 'Scary', private: kept }]),
  );
});
