import { renderHook } from '@testing-library/react-native';

import { getCapsuleState } from '@/capsule';
import { submitPageEvidenceInBackground, subscribePageEvidence } from '@/jobs/page-evidence';
import { listScanDrafts } from '@/jobs/scan-drafts';
import { resolveScannedIsbn } from '@/jobs/scanned-isbn';
import { kvSet } from '@/store/kv';
import { waitForSyncIdle } from '@/sync';

import { ENTRIES, idOf } from '../../service/catalogue/books';
import { passTimeUntil } from '../../tests/support/clock';
import { coverPhoto, photoFile } from '../../tests/support/photos';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { useBackgroundWork } from './use-background-work';

let service: TestService;

beforeEach(async () => {
  service = await serviceForTest({ now: () => Date.now() });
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

test('photographed pages are sent and read to the end though the app ends in between', async () => {
  let reading: string[] = [];
  subscribePageEvidence((bookIds) => (reading = bookIds));
  const { bookId } = await resolveScannedIsbn('9799900000018');
  const uris = [await photoFile(coverPhoto('thunder'))];
  submitPageEvidenceInBackground({ bookId, title: '?', uris, identify: true });
  await passTimeUntil(() => service.heard.some((line) => line.includes('page-evidence/')), service);

  let hasEnded = false;
  service.between = async ({ path }, answer) => {
    if (!path.endsWith('/page-evidence')) return answer();
    service.between = null;
    await signIn(service);
    hasEnded = true;
    return answer();
  };
  const { key, title } = ENTRIES.find(({ set }) => set)!;
  submitPageEvidenceInBackground({ bookId: idOf(key), title, uris, box: true });
  await passTimeUntil(() => hasEnded, service);
  expect(reading).toEqual([]);

  const { unmount } = renderHook(() => useBackgroundWork(true));
  await passTimeUntil(() => reading.length === 2, service);
  await passTimeUntil(() => reading.length === 0, service);
  unmount();
  expect(await listScanDrafts()).toMatchObject([{ kind: 'name', bookId, photoUri: uris[0] }]);
  expect(getCapsuleState().inbox.map((notice) => notice.title)).toContain('盒子背面读好了');
});
