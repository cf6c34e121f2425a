import { renderHook, waitFor } from '@testing-library/react-native';

import { kvSet } from '@/store/kv';
import { waitForSyncIdle } from '@/sync';

import { serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { useBackgroundWork } from './use-background-work';

let service: TestService;

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
});
afterEach(async () => {
  await waitForSyncIdle();
  await service.close();
});

test('a book that was being looked for when the app ended is looked for again', async () => {
  const watched = { bookId: 'ladder', kind: 'title', isbn: null, title: null, at: Date.now() };
  await kvSet('identify_watch', JSON.stringify([watched]));
  const { unmount } = renderHook(() => useBackgroundWork(true));
  await waitFor(() => expect(service.heard.join()).toContain('/books/ladder'), { timeout: 10_000 });
  unmount();
});
