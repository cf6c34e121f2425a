import { renderHook } from '@testing-library/react-native';

import { kvSet } from '@/store/kv';
import { waitForSyncIdle } from '@/sync';

import { passTimeUntil } from '../../tests/support/clock';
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
  let looks = 0;
  service.between = async ({ path }, answer) => {
    if (!path.startsWith('/books/ladder')) return answer();
    looks += 1;
    throw new Error('connection lost');
  };
  // The watch's timer is to run on made-up time.
  await passTimeUntil(() => true, service);
  const start = Date.now();
  const { unmount } = renderHook(() => useBackgroundWork(true));
  // The first look comes with the first sync, whether the book is followed or not.
  await passTimeUntil(() => looks > 1, service);
  expect(Date.now() - start).toBeLessThan(60_000);
  unmount();
});
