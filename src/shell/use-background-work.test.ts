/*
 * Checks that `useBackgroundWork` takes up what an earlier run of the app left unfinished: a
 * search for a book, the reading of photographed pages and a first download. Each test first
 * creates the unfinished state, then mounts the hook and waits for the work to go on. Requests go
 * to a test service, and its `between` hook lets a test count them, break them off or step in
 * before the answer.
 */
import { renderHook, waitFor } from '@testing-library/react-native';

import { fetchMe } from '@/api/session';
import { getCapsuleState } from '@/capsule';
import { submitPageEvidenceInBackground, subscribePageEvidence } from '@/jobs/page-evidence';
import { listScanDrafts } from '@/jobs/scan-drafts';
import { resolveScannedIsbn } from '@/jobs/scanned-isbn';
import { kvSet } from '@/store/kv';
import { listWishlist } from '@/store/wishlist';
import { waitForSyncIdle } from '@/sync';
import { useNoChild } from '@/sync/first-sync';

import { ENTRIES, idOf } from '../../service/catalogue/books';
import { writeRow } from '../../service/core/rows';
import { passTimeUntil } from '../../tests/support/clock';
import { setOnline } from '../../tests/support/network';
import { coverPhoto, photoFile } from '../../tests/support/photos';
import { serviceForTest, type TestService } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { useBackgroundWork } from './use-background-work';

let service: TestService;

beforeEach(async () => {
  // The arrow function looks up `Date.now` at each call, so the service follows the clock even if
  // a test replaces it later.
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
});
afterEach(async () => {
  // Lets a running sync finish first; otherwise it could still send requests to a service that is
  // closed.
  await waitForSyncIdle();
  await service.close();
});

test('a book that was being looked for when the app ended is looked for again', async () => {
  // Written to the store before the hook is mounted, as an earlier run would have left it.
  const watched = { bookId: 'ladder', kind: 'title', isbn: null, title: null, at: Date.now() };
  await kvSet('identify_watch', JSON.stringify([watched]));
  let looks = 0;
  service.between = async ({ path }, answer) => {
    if (!path.startsWith('/books/ladder')) return answer();
    looks += 1;
    // The book never arrives, so the search stays open and has a reason to ask again.
    throw new Error('connection lost');
  };
  // Starts the made-up clock first, so that the watch's timer runs on it.
  await passTimeUntil(() => true, service);
  const start = Date.now();
  const { unmount } = renderHook(() => useBackgroundWork(true));
  // After the first sync, the app asks for the book in any case. It only asks again if it has taken
  // up the search.
  await passTimeUntil(() => looks > 1, service);
  expect(Date.now() - start).toBeLessThan(60_000);
  unmount();
});

test('photographed pages are sent and read to the end though the app ends in between', async () => {
  let reading: string[] = [];
  const takenUp = new Set<string>();
  // `reading` holds just the latest report, while `takenUp` collects each book that was ever
  // reported.
  subscribePageEvidence((bookIds) => {
    reading = bookIds;
    bookIds.forEach((id) => takenUp.add(id));
  });
  const { bookId } = await resolveScannedIsbn('9799900000018');
  const uris = [await photoFile(coverPhoto('thunder'))];
  const { key, title } = ENTRIES.find(({ set }) => set)!;
  const boxId = idOf(key);
  let hasEnded = false;
  service.between = async ({ path }, answer) => {
    // The app ends before it hears that the service has read the first book's pages.
    if (path.startsWith('/books/page-evidence/')) throw new Error('connection lost');
    // Signing in again in the middle of the second submission plays the end of the app. The
    // service still answers it, so this job too is left half done.
    if (path !== `/books/${boxId}/page-evidence`) return answer();
    await signIn(service);
    service.between = null;
    hasEnded = true;
    return answer();
  };
  submitPageEvidenceInBackground({ bookId, title: '?', uris, identify: true });
  // The slash at the end matters: it matches the question about the first book's pages, but not a
  // submission, whose path ends in `page-evidence`.
  await passTimeUntil(() => service.heard.some((line) => line.includes('page-evidence/')), service);
  submitPageEvidenceInBackground({ bookId: boxId, title, uris, box: true });
  await passTimeUntil(() => hasEnded, service);
  expect(reading).toEqual([]);
  // Forgets the books reported before the end, so that the two counted below can only come from
  // the hook.
  takenUp.clear();

  const { unmount } = renderHook(() => useBackgroundWork(true));
  // An empty `reading` alone would already be true here. Together with two books taken up, it
  // means that both were started and finished.
  await passTimeUntil(() => takenUp.size === 2 && reading.length === 0, service);
  unmount();
  // The two books end differently: the first leaves a draft that asks for its name, the box a
  // notice in the inbox.
  expect(await listScanDrafts()).toMatchObject([{ kind: 'name', bookId, photoUri: uris[0] }]);
  expect(getCapsuleState().inbox.map((notice) => notice.title)).toContain('盒子背面读好了');
});

test('a first download that breaks off goes on once the connection is back, and none of it is news', async () => {
  const { family } = await fetchMe();
  const add = (table: string, id: string, values: object) =>
    writeRow(service.service, family.id, table, id, values as Record<string, unknown>);
  // The first part of the download ends with the first wish.
  const { db } = service.service;
  // Counted before the wishes are added. If the larger table has five rows, a page holds six: the
  // five old ones and one wish.
  const counts = ['rows', 'known_books'].map((table) => db.all(`SELECT 1 FROM ${table}`).length);
  service.service.pageSize = 1 + Math.max(...counts);
  for (const key of ['ducks', 'whale', 'thunder']) {
    add('wishlist', key, { book_id: idOf(key), review_status: 'pending' });
  }
  add('children', 'mia', { name: 'Mia' });
  await fetchMe();
  service.between = async ({ path, body }, answer) => {
    // The first request has `since` 0 and gets its answer; the ones for the following parts fail.
    if (path === '/sync' && body.since > 0) throw new Error('connection lost');
    return answer();
  };

  const { result, unmount } = renderHook(() => {
    useBackgroundWork(true);
    return useNoChild();
  });
  await waitFor(async () => expect(await listWishlist()).not.toEqual([]));
  // A broken download must not pass for a family without children, so `noChild` stays false while
  // the sync is awaited.
  const broken = { noChild: false, childUnknown: false, awaitingSync: true };
  await waitFor(() => expect(result.current).toEqual(broken));

  // The service has to answer again before the app learns that it is online, or the new attempt
  // would fail as well.
  service.between = null;
  setOnline(true);
  await waitFor(() => expect(result.current.awaitingSync).toBe(false));
  expect(await listWishlist()).toHaveLength(3);
  // Notices about books are known by their route. Wishes from the first download must not cause
  // any, even if they come in two parts.
  const told = getCapsuleState().inbox.filter(({ route }) => route?.startsWith('/book/'));
  expect(told).toEqual([]);
  unmount();
});
