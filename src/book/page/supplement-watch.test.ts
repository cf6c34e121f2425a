/*
 * Runs the watch on a book's evaluation against a test service, once to a stored result and once
 * to the point where it gives up. Each test asks the service for the supplement first; then
 * `watchToTheEnd` starts the watch, lets time pass until the book is no longer watched, and
 * returns the notices that lead to that book's page.
 */
import { supplementInsight } from '@/api/books';
import { normalizeInsight } from '@/lib/insight';
import { getBook } from '@/store/books';
import { getDb } from '@/store/db';
import { strings } from '@/strings';
import { waitForSyncIdle } from '@/sync';

import { ENTRIES, idOf } from '../../../service/catalogue/books';
import { passTimeUntil } from '../../../tests/support/clock';
import { serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { told } from '../../../tests/support/told';
import { followSupplements, watchSupplement } from './supplement-watch';

const { contentNotes: t } = strings('zh');
const old = ENTRIES.find(({ unchecked }) => unchecked)!;
const bookId = idOf(old.key);
let service: TestService;
let isWatched = false;
// This one subscription lasts through all the tests, and `isWatched` turns false when the watch
// drops the book.
followSupplements((all) => (isWatched = all.has(bookId)));

beforeEach(async () => {
  service = await serviceForTest({ now: () => Date.now() });
  await signIn(service);
  await waitForSyncIdle();
  await told();
});
afterEach(async () => {
  jest.useRealTimers();
  await service.close();
});

async function watchToTheEnd(): Promise<(string | null)[][]> {
  await passTimeUntil(() => true, service);
  watchSupplement(bookId, old.title);
  expect(isWatched).toBe(true);
  await passTimeUntil(() => !isWatched, service);
  jest.useRealTimers();
  const news = await told();
  return news.filter(([, , route]) => route === `/book/${bookId}`);
}

test('what was added is stored, and told', async () => {
  await supplementInsight(bookId);
  expect(await watchToTheEnd()).toEqual([[t.done(old.title), t.doneDetail(1), expect.anything()]]);
  expect(normalizeInsight((await getBook(bookId))!.insight)!.content_notes).toHaveLength(1);
});

test('what can’t be stored isn’t told as done, and the wait has an end', async () => {
  await supplementInsight(bookId);
  const db = await getDb();
  // The trigger makes each insert of a book fail, so no check gets as far as the notice of
  // success. The watch goes on asking until its time is up.
  await db.exec(
    `CREATE TEMP TRIGGER full BEFORE INSERT ON books BEGIN SELECT RAISE(ABORT, 'disk full'); END`,
  );
  expect(await watchToTheEnd()).toEqual([[t.gaveUp(old.title), null, expect.anything()]]);
  await db.exec('DROP TRIGGER full');
});
