/*
 * Renders the book search against a test service and checks which requests go out, what the page
 * shows and what is stored. The tests share one signed-in service, its growing list of heard
 * requests and one database. So they use different queries, because an AI answer remembered for
 * one query would show up again under it. A test that changes the built-in copy or
 * `service.between` puts it back, and one that renders unmounts its view.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { strings } from '@/strings';
import { waitForSyncIdle } from '@/sync';
import { adoptBuiltinCopy } from '@/sync/builtin-copy';

import { idOf } from '../../../service/catalogue/books';
import { setClock } from '../../../tests/support/clock';
import { opened } from '../../../tests/support/router';
import { insertBooks, rowsOf } from '../../../tests/support/rows';
import { serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { told } from '../../../tests/support/told';
import { loadAiSearchMemo, saveAiSearchMemo } from './ai-search-memo';
import { WebBookResults } from './web-book-results';

jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));
// Covers pulse while they load, which would go on after the test.
jest.mock('@/ui/cover-thumb', () => ({ CoverThumb: () => null }));

const { webSearch: t, byHand, errors } = strings('zh');
let service: TestService;

beforeAll(async () => {
  service = await serviceForTest();
  await signIn(service);
  await waitForSyncIdle();
});
afterAll(async () => {
  // Syncing must have ended before the service closes, or its last requests would find nobody to
  // answer.
  await waitForSyncIdle();
  await service.close();
});

/**
 * Turns the requests heard so far into short labels, in order: one ending in
 * `search?q=%E6%81%90%E9%BE%99&scope=db` becomes 'db 恐龙'. An empty array makes `flatMap` drop a
 * request that is no search.
 */
const searches = () =>
  service.heard.flatMap((request) => {
    const [, q, scope] = /search\?q=(.*)&scope=(\w+)$/.exec(request) ?? [];
    if (q) return `${scope} ${decodeURIComponent(q)}`;
    return request.includes('ai-search') ? 'ai' : [];
  });
const results = (query: string, excludeIds: string[] = []) => (
  <WebBookResults query={query} child={null} excludeIds={new Set(excludeIds)} />
);

test('a search widens step by step, and a wish takes the book in', async () => {
  const view = render(results('恐'));
  // The unfinished '恐' must not reach the service, and the space at the end is trimmed, so only
  // '恐龙' is expected below.
  view.rerender(results('恐龙 '));
  fireEvent.press(await screen.findByText(t.more));
  fireEvent.press((await screen.findAllByText(t.wish))[0]!);
  await screen.findByText(t.wished);
  expect(searches()).toEqual(['db 恐龙', 'external 恐龙']);
  await told();
  const wishes = await rowsOf('wishlist');
  expect(wishes).toMatchObject([{ source: 'search', child_id: null }]);
  // Once the book is at home, nobody needs to wish for it.
  view.rerender(results('恐龙', [String(wishes[0]!.book_id)]));
  // The trimmed query is the same as before, so the results keep their state and the found card
  // stays. Without `ownedIds`, the excluded ids count as owned, which turns its wish button into
  // the badge.
  screen.getByText(t.haveBadge);

  // A book on the shelf isn't offered. If the wider search finds nothing, the AI begins by itself.
  view.rerender(results('月亮猫', [idOf('moon-cat')]));
  fireEvent.press(await screen.findByText(t.more));
  await screen.findByText(t.aiSearching('月亮猫'));
  // The first two labels belong to '恐龙', since the list of heard requests is never emptied here.
  expect(searches().slice(2)).toEqual(['db 月亮猫', 'external 月亮猫', 'ai']);
  view.unmount();
});

test('on the wish list a typed title becomes a wish, and an ISBN leads to its book', async () => {
  // With `wantsTitle` the link for the typed text is there at once, so the presses below needn't
  // wait for a search.
  const results = (query: string) => (
    <WebBookResults query={query} child={null} excludeIds={new Set()} wantsTitle wishesTitle />
  );
  const view = render(results('Red Scarf'));
  fireEvent.press(screen.getByText(t.useTyped('Red Scarf')));
  await waitFor(async () =>
    expect(await told()).toEqual([[t.wishToast('Red Scarf'), null, '/wishlist']]),
  );
  // An ISBN-10 becomes an ISBN-13: 978 goes in front, the old check digit 0 is dropped, and the
  // new one is 3. The link then opens the book's page, even though `wishesTitle` is set.
  view.rerender(results('0-06-443017-0'));
  fireEvent.press(screen.getByText(t.useIsbn('9780064430173')));
  expect(opened).toEqual(['/open-book?isbn=9780064430173']);
  view.unmount();
});

test('what the AI found is remembered for a month', async () => {
  setClock('2026-03-01 10:00');
  const found = [{ title: '修星星的人' }];
  await saveAiSearchMemo('  Stars ', found);
  await saveAiSearchMemo('nothing', []);
  setClock('2026-03-30 10:00');
  // After 29 days the answer is still there, and spaces, case and full-width letters make no
  // difference to the query.
  expect(await loadAiSearchMemo('ＳＴＡＲＳ')).toEqual(found);
  setClock('2026-04-02 10:00');
  await saveAiSearchMemo('moon', found);
  const keys = await rowsOf('kv', `key LIKE 'ai_search_memo:%'`);
  // The answer for 'stars' is 32 days old by now, and saving another one has swept it out. The
  // empty answer for 'nothing' has left no row either.
  expect(keys.map(({ key }) => key)).toEqual(['ai_search_memo:moon']);
  expect(await loadAiSearchMemo('stars')).toBeNull();
  jest.useRealTimers();
});

test('what is found while the AI doesn’t answer is shown, but not remembered', async () => {
  // Without the outside search, the link to the AI search comes right after the catalogue's
  // results.
  await adoptBuiltinCopy({ outside_search: { enabled: false } });
  for (const partial of [true, false]) {
    const query = partial ? '灯笼' : '风车';
    // Only the AI search gets a made-up answer; all other requests go on to the service.
    service.between = async ({ path }, answer) =>
      path === '/books/ai-search'
        ? Response.json({ candidates: [{ title: '修星星的人' }], partial })
        : answer();
    const view = render(results(query));
    fireEvent.press(await screen.findByText(t.aiLink(query)));
    await screen.findByText('修星星的人');
    view.unmount();
  }
  service.between = null;
  // The complete answer came second. Once it is stored, the partial one before it would have been
  // stored too, so the null below means something.
  await waitFor(async () => expect(await loadAiSearchMemo('风车')).toHaveLength(1));
  expect(await loadAiSearchMemo('灯笼')).toBeNull();
  await adoptBuiltinCopy({});
});

test('books at home that only their evaluation tells of are named', async () => {
  const [id, on_shelf] = [idOf('moon-cat'), true];
  // A remembered answer is shown without a tap. The title doesn't contain the query, so the
  // catalogue's own search can't be what names this book.
  await saveAiSearchMemo('别怕黑', [{ title: '月亮猫', known: true, id, on_shelf }]);
  const view = render(results('别怕黑', [id]));
  await screen.findByText(t.aiAtHome('《月亮猫》'));
  expect(screen.queryByText(t.aiAllKnown)).toBeNull();
  view.unmount();
});

test('a book that the AI found stands on the page once', async () => {
  await saveAiSearchMemo('灯', [
    { title: '云上 灯塔', known: true, id: 'x' },
    { title: '修星星的人', isbn: '1' },
    { title: '修星星的人', isbn: '1' },
  ]);
  const view = render(results('灯'));
  await waitFor(() => expect(screen.getAllByText('修星星的人')).toHaveLength(1));
  // The pattern takes the title with or without the space, so a second card in either spelling
  // would count.
  expect(screen.getAllByText(/云上 ?灯塔/)).toHaveLength(1);
  // No evaluation is being written, so the notice doesn't promise one.
  fireEvent.press(screen.getAllByText(t.wish).at(-1)!);
  await screen.findByText(t.wished);
  expect(await told()).toEqual([[t.wishToast('修星星的人'), null, '/wishlist']]);
  view.unmount();
});

// Each row gives the end of the test's name, whether evaluation and photo reading are on, and what
// the page says once the retry has found nothing outside: the AI starts, or the page says that
// there is no such book.
test.each([
  ['', true, t.aiSearching('修星星的人')],
  [' and a model', false, byHand.notFound('修星星的人')],
])('a search without a connection%s says so, and can be tried again', async (_, enabled, then) => {
  await adoptBuiltinCopy({ evaluation: { enabled }, photo_reading: { enabled } });
  service.between = async () => {
    throw new TypeError('Network request failed');
  };
  const view = render(results('修星星的人'));
  fireEvent.press(await screen.findByText(t.more));
  const again = await screen.findByText(errors.crashRetry);
  screen.getByText(t.useTyped('修星星的人'));
  // While the service can't be reached, the page must not claim that nothing was found.
  expect(screen.queryByText(then)).toBeNull();
  service.between = null;
  fireEvent.press(again);
  await screen.findByText(then);
  view.unmount();
  await adoptBuiltinCopy({});
});

test('a service that can’t search outside its catalogue offers the AI search at once', async () => {
  await adoptBuiltinCopy({ outside_search: { enabled: false } });
  const view = render(results('风筝'));
  await screen.findByText(t.aiLink('风筝'));
  expect(screen.queryByText(t.more)).toBeNull();
  view.unmount();
  await adoptBuiltinCopy({});
});

test('what has come home since the AI search, in any edition, isn’t offered as a wish', async () => {
  const author = 'Julia Donaldson';
  // The ISBN and the case of the title differ from the remembered book, so only title and author
  // can match them. The memo has no id either, so the match has to be made against today's shelf.
  await insertBooks({ id: 'home', title: 'Room on the Broom', author, isbn: '2', shelved: true });
  await saveAiSearchMemo('witch', [{ title: 'ROOM ON THE BROOM', author, isbn: '1' }]);
  const view = render(results('witch', ['home']));
  await screen.findByText(t.aiAtHome('《ROOM ON THE BROOM》'));
  expect(screen.queryByText(t.wish)).toBeNull();
  view.unmount();
});
