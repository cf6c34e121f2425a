/*
 * Mounts `useUpkeep` for a book with and without an evaluation and counts the sync requests that
 * reach the service: none in the first case, exactly one more in the second.
 */
import { renderHook, waitFor } from '@testing-library/react-native';

import { waitForSyncIdle } from '@/sync';

import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { type BookPage } from '../page/book-page';
import { useUpkeep } from './use-upkeep';

test('a book’s page brings the evaluation that came by itself since the last sync', async () => {
  const service = await serviceForTest();
  await signIn(service);
  await waitForSyncIdle();
  // The effects have already run when `renderHook` returns, so the page can be unmounted right
  // away.
  const open = (insight: object | null) =>
    renderHook(() =>
      useUpkeep({ id: 'x', held: true, evaluates: true, book: {}, insight } as BookPage),
    ).unmount();
  const syncs = () => service.heard.filter((request) => request === 'POST /sync').length;
  const before = syncs();
  open({});
  await waitForSyncIdle();
  expect(syncs()).toBe(before);
  open(null);
  await waitFor(() => expect(syncs()).toBe(before + 1));
  await waitForSyncIdle();
  await service.close();
});
