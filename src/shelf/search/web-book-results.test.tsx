import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import { strings } from '@/strings';
import { waitForSyncIdle } from '@/sync';
import { adoptBuiltinCopy } from '@/sync/builtin-copy';

import { idOf } from '../../../service/catalogue/books';
import { setClock } from '../../../tests/support/clock';
import { rowsOf } from '../../../tests/support/rows';
import { serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { told } from '../../../tests/support/told';
import { loadAiSearchMemo, saveAiSearchMemo } from './ai-search-memo';
import { WebBookResults } from './web-book-results';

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
  await waitForSyncIdle();
  await service.close();
});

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
  view.rerender(results('恐龙 '));
  fireEvent.press(await screen.findByText(t.more));
  fireEvent.press((await screen.findAllByText(t.wish))[0]!);
  await screen.findByText(t.wished);
  expect(searches()).toEqual(['db 恐龙', 'external 恐龙']);
  await told();
  expect(await rowsOf('wishlist')).toMatchObject([{ source: 'search', child_id: null }]);

  // A book on the shelf isn't offered. If the wider search finds nothing, the AI begins by itself.
  view.rerender(results('月亮猫', [idOf('moon-cat')]));
  fireEvent.press(await screen.findByText(t.more));
  await screen.findByText(t.aiSearching('月亮猫'));
  expect(searches().slice(2)).toEqual(['db 月亮猫', 'external 月亮猫', 'ai']);
  view.unmount();
});

test('what the AI found is remembered for a month', async () => {
  setClock('2026-03-01 10:00');
  const found = [{ title: '修星星的人' }];
  await saveAiSearchMemo('  Stars ', found);
  await saveAiSearchMemo('nothing', []);
  setClock('2026-03-30 10:00');
  expect(await loadAiSearchMemo('ＳＴＡＲＳ')).toEqual(found);
  setClock('2026-04-02 10:00');
  await saveAiSearchMemo('moon', found);
  const keys = await rowsOf('kv', `key LIKE 'ai_search_memo:%'`);
  expect(keys.map(({ key }) => key)).toEqual(['ai_search_memo:moon']);
  expect(await loadAiSearchMemo('stars')).toBeNull();
  jest.useRealTimers();
});

test('books at home that only their evaluation tells of are named', async () => {
  const [id, on_shelf] = [idOf('moon-cat'), true];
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
  expect(screen.getAllByText(/云上 ?灯塔/)).toHaveLength(1);
  // No evaluation is being written, so the notice doesn't promise one.
  fireEvent.press(screen.getAllByText(t.wish).at(-1)!);
  await screen.findByText(t.wished);
  expect(await told()).toEqual([[t.wishToast('修星星的人'), null, '/wishlist']]);
  view.unmount();
});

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
  expect(screen.queryByText(then)).toBeNull();
  service.between = null;
  fireEvent.press(again);
  await screen.findByText(then);
  view.unmount();
  await adoptBuiltinCopy({});
});
