/*
 * Checks that what a child has reached with a book survives when the book gets another id, first
 * through a correction and then through a scanned edition. One snapshot function gathers badges,
 * plan figures, celebrations and dismissed questions, and its result under each new id must equal
 * the one taken under the first. Each change of id is followed by a sync before the next snapshot.
 */
import { submitProposal } from '@/api/contributions';
import { scanIsbn } from '@/api/scanning';
import { addDays, localDate } from '@/lib/day';
import { planCard } from '@/insights/figures/rhythm';
import { addBoxRegroup, subscribeBoxRegroups } from '@/jobs/box-regroups';
import { celebratedKeys, lastCelebrated, rememberCelebrated } from '@/milestones/celebration';
import { computeMilestones, loadMilestoneInput } from '@/milestones/milestones';
import { loadSeen, markMilestonesSeen } from '@/milestones/seen-badges';
import { upsertChild } from '@/store/children';
import { listPlanHistory } from '@/store/plans';
import { dismissSetHint, isSetHintDismissed } from '@/store/set-hints';
import { ensureOnShelf } from '@/store/shelf';
import { dismissedMatches, dismissWishlistMatch } from '@/store/wish-editions';
import { bookIdNow, syncFresh } from '@/sync';

import { insertBook } from '../../service/books/catalogue';
import { insert } from '../../tests/support/rows';
import { serviceForTest } from '../../tests/support/service';
import { signIn } from '../../tests/support/sign-in';
import { reactionDue, skipReaction } from './reaction/ask';

/**
 * The date is taken once, so all the days counted back from it fit together.
 */
const today = localDate();
const daysAgo = (days: number) => addDays(today, -days);

test('what a child has reached with a book stays when it is corrected', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const real = { title: 'Owls', meta_source: 'openlibrary' };
  const found = { ...real, isbn: '9780140000047', meta_source: 'openlibrary-search' };
  const { id: book_id } = insertBook(service.service, found);
  const wished = insertBook(service.service, { ...real, title: 'The owls' }).id;
  const child = await upsertChild({ name: 'Mia', birthday: '2020-02-02' });
  await syncFresh();
  await ensureOnShelf(book_id);
  const days = Array.from({ length: 15 }, () => ({ books: [{ book_id }] }));
  const plan = { child_id: child, content: { days }, dirty: 1 };
  await insert(
    'plans',
    { ...plan, id: 'earlier', created_at: `${daysAgo(30)} 08:00:00`, deleted: 1 },
    { ...plan, id: 'latest', created_at: `${daysAgo(2)} 08:00:00` },
  );
  const reading = { book_id, child_id: child, dirty: 1 };
  // The five readings lie 25 to 21 days back, after the earlier plan was made and before the
  // latest one.
  const readings = [25, 24, 23, 22, 21].map((ago) => ({
    ...reading,
    id: `log-${ago}`,
    read_at: `${daysAgo(ago)} 19:00:00`,
  }));
  await insert('reading_logs', ...readings);
  await syncFresh();

  // Everything is loaded anew on each call. Only the last four values are asked for by `id`;
  // badges, news and plan figures are asked for by child, and show whether the rows still belong
  // together.
  const look = async (id: string) => {
    const input = await loadMilestoneInput(child);
    const { earned } = computeMilestones(input);
    const seen = await loadSeen(child, []);
    const history = await listPlanHistory(child);
    return {
      badges: earned.map(({ key, tier }) => `${key} ${tier}`),
      news: earned.flatMap(({ id: badge }) => (seen.has(badge) ? [] : badge)),
      planned: planCard(history, input.logs, { start: daysAgo(40), end: today, days: 41 }),
      celebrated: (await lastCelebrated(celebratedKeys(child).book(id)))(),
      closed: await isSetHintDismissed(id),
      isOther: (await dismissedMatches())(wished, id),
      asks: await reactionDue(id, child),
    };
  };
  // Marking all earned badges as seen makes `news` start out empty. A badge that came back under
  // another id would turn up there.
  const { earned } = computeMilestones(await loadMilestoneInput(child));
  await markMilestonesSeen(
    child,
    earned.map(({ id }) => id),
  );
  // This and the next three calls store something under the first id, which has to be found again
  // under the later ones.
  await rememberCelebrated(celebratedKeys(child).book(book_id), '1');
  await dismissSetHint(book_id);
  await dismissWishlistMatch(wished, book_id);
  await skipReaction(book_id, child);
  const before = await look(book_id);
  expect(before).toMatchObject({
    badges: expect.arrayContaining(['plan 1', 'reread 5']),
    news: [],
    planned: { planned: 17, done: 15 },
    celebrated: '1',
    closed: true,
    isOther: true,
    asks: false,
  });

  await addBoxRegroup({ bookId: book_id, title: 'Owls', coverUrl: null });
  // The listener keeps the newest list, so `toSort` shows whether the waiting entry has moved to
  // the new id without being added again.
  let toSort: string[] = [];
  const leave = subscribeBoxRegroups((boxes) => (toSort = boxes.map(({ bookId }) => bookId)));

  await submitProposal(book_id, { values: { publisher: 'Ours' } });
  await syncFresh();
  const copy = bookIdNow(book_id);
  // Without a really different id, the comparison below would only hold the book against itself.
  expect(copy).not.toBe(book_id);
  expect(await look(copy)).toEqual(before);
  expect(toSort).toEqual([copy]);
  leave();

  // The copy turns out to be another edition.
  insertBook(service.service, { ...real, isbn: '9780140000054' });
  const { book_id: edition } = await scanIsbn('9780140000054');
  await syncFresh();
  expect(edition).not.toBe(copy);
  // `before` still dates from the first id, so this covers both changes in a row.
  expect(await look(edition!)).toEqual(before);
  await service.close();
});
