/*
 * Checks how remote facts of one book are merged when answers come late, fail or belong to a
 * family that has gone. Each test sets `service.between` to change, refuse or delay an answer,
 * then reads the result through `remoteFactsOf`.
 */
import { moveScopeEpoch, tellLocalScopeWiped } from '@/lib/scope';
import { resetLocalData } from '@/store/db';
import { waitForSyncIdle } from '@/sync';

import { ENTRIES, idOf } from '../../../service/catalogue/books';
import { answerOf, serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { loadAllSeries, refreshRemoteFacts, remoteFactsOf } from './remote-facts';

/**
 * The first book of a series, which is why a test below expects position 1.
 */
const bookId = idOf(ENTRIES.find(({ series }) => series?.[1] === 1)!.key);
let service: TestService;

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await waitForSyncIdle();
});
afterEach(async () => {
  // Taken out first, so that the remaining sync gets unaltered answers.
  service.between = null;
  await waitForSyncIdle();
  await service.close();
  await resetLocalData();
});

const shownOf = () => remoteFactsOf(bookId).series?.books.length ?? 0;

test('a series that was loaded in full stays full, also when a shorter answer comes late', async () => {
  service.between = async ({ path }, answer) => {
    const given = await answer();
    if (!path.endsWith('/series')) return given;
    const series = JSON.parse(await given.text());
    // Two books are the fewest for which `toSeriesCard` still gives a card.
    return answerOf(200, { ...series, books: series.books.slice(0, 2) });
  };
  await refreshRemoteFacts(bookId);
  expect(shownOf()).toBe(2);
  // Not awaited: it must read `hasAllSeries` as false before the full load sets it.
  const refreshed = refreshRemoteFacts(bookId);
  await loadAllSeries(bookId);
  await refreshed;
  const all = shownOf();
  expect(all).toBeGreaterThan(2);
  // This run finds `hasAllSeries` true and asks for the whole series itself.
  await refreshRemoteFacts(bookId);
  expect(shownOf()).toBe(all);
});

test('what one part of the service fails to answer leaves the others alone', async () => {
  await refreshRemoteFacts(bookId);
  service.between = async ({ path }, answer) => {
    if (path.includes('/series')) throw new TypeError('Network request failed');
    return answer();
  };
  await refreshRemoteFacts(bookId);
  expect(remoteFactsOf(bookId)).toMatchObject({
    series: { position: 1 },
    community: {},
  });
});

test('an answer for the former family is nothing to the next', async () => {
  service.between = async ({ path }, answer) => {
    const given = await answer();
    if (path.endsWith('/community')) {
      // The scope moves before the answer is handed over, so the waiting guard belongs to the
      // former family.
      moveScopeEpoch();
      tellLocalScopeWiped();
    }
    return given;
  };
  await refreshRemoteFacts(bookId).catch(() => undefined);
  await service.idle();
  expect(remoteFactsOf(bookId)).toMatchObject({ community: null, series: null });
});
