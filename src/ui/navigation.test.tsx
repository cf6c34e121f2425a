/*
 * Checks how pages are opened, closed and compared. The first tests render a small app with tabs
 * inside a stack, move through it with the router and the helpers, and then compare the names left
 * in the stack. The later ones need no app: they give plain objects and addresses to the helpers.
 */
import { act } from '@testing-library/react-native';
import { router, Stack, Tabs, useNavigationContainerRef } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';

import { backToTabs, dropSamePageBelow, isSamePage, isTabRoute, resetTo } from './navigation';
import { openRoute } from './open-route';
import { readStack, setStackContainer } from './stack';

/**
 * Hands over the container's ref while rendering, so it is set before the stack below renders.
 */
function Root() {
  setStackContainer(useNavigationContainerRef());
  return <Stack />;
}

const page = () => null;

function openApp() {
  return renderRouter(
    {
      _layout: Root,
      '(tabs)/_layout': () => <Tabs />,
      '(tabs)/index': page,
      '(tabs)/settings': page,
      'book/[id]': page,
      family: page,
      'member/[id]': page,
      locations: page,
      scan: page,
      login: page,
    },
    { initialUrl: '/' },
  );
}

/**
 * Names the pages of the outer stack only. Both tabs appear there as `(tabs)`, so the tests read
 * the path to tell which tab is in front.
 */
const names = () => readStack()?.routes.map(({ name }) => name);

// Covers both ways through `backToTabs`: with books above the tabs it dismisses them, and with the
// tabs in front it only changes the tab. After the reset, no tabs are left below the login page,
// and they must take its place.
test('the tabs are gone back to, and a reset leaves one page', () => {
  const app = openApp();
  act(() => router.push('/book/5'));
  act(() => router.push('/book/7'));
  expect(names()).toEqual(['(tabs)', 'book/[id]', 'book/[id]']);

  act(() => backToTabs(router, '/(tabs)/settings'));
  expect(names()).toEqual(['(tabs)']);
  expect(app.getPathname()).toBe('/settings');
  act(() => backToTabs(router));
  expect(app.getPathname()).toBe('/');

  act(() => router.push('/book/5'));
  act(() => resetTo(router, '/login'));
  expect(names()).toEqual(['login']);
  act(() => backToTabs(router));
  expect(names()).toEqual(['(tabs)']);
});

test('a notice that leads to a tab lays no second set of tabs over the page in front', () => {
  const app = openApp();
  act(() => openRoute('/book/5'));
  act(() => openRoute('/settings'));
  expect([names(), app.getPathname()]).toEqual([['(tabs)'], '/settings']);
});

// Before the last call the stack holds the tabs, book 5 and two pages to be left. Those two go,
// but book 5 stays below book 7.
test.each([
  ['sheets that were left open', '/family', '/member/3'],
  ['the camera over the bookcases', '/locations', '/scan'],
] as const)('a notification’s page takes the place of %s', (_, sheet, over) => {
  openApp();
  act(() => openRoute('/book/5'));
  act(() => router.push(sheet));
  act(() => router.push(over));
  act(() => openRoute('/book/7'));
  expect(names()).toEqual(['(tabs)', 'book/[id]', 'book/[id]']);
});

// With `[id]` in the name, only the id counts, so `from` is ignored and 5 equals '5'. Without it,
// all parameters count, and a missing one equals `undefined`.
test.each([
  ['the same book', { id: 5, from: 'scan' }, { id: '5' }, 'book/[id]', true],
  ['another book', { id: '5' }, { id: '7' }, 'book/[id]', false],
  ['one volume, one set', { isbn: '979', v: '2' }, { isbn: '979' }, 'open-book', false],
  ['no parameters', undefined, { v: undefined }, 'open-book', true],
])('same page: %s', (_, first, second, name, same) => {
  expect(isSamePage({ name, params: first }, { name, params: second })).toBe(same);
});

// `drop` gives the keys passed to `reset`, or `undefined` if it wasn't called. So a copy with
// another book in between stays, and nothing happens if the given key isn't the top page's.
test('only copies directly below the newest page go', () => {
  const book = (key: string, id: string) => ({ key, name: 'book/[id]', params: { id } });
  const drop = (routes: { key: string; name: string }[], key: string) => {
    const reset = jest.fn();
    dropSamePageBelow({ getState: () => ({ routes, index: routes.length - 1 }), reset }, key);
    return reset.mock.calls[0]?.[0].routes.map((route: { key: string }) => route.key);
  };
  expect(drop([book('a', '7'), book('b', '5'), book('c', '5'), book('d', '5')], 'd')).toEqual([
    'a',
    'd',
  ]);
  expect(drop([book('a', '5'), book('b', '7'), book('c', '5')], 'c')).toBeUndefined();
  expect(drop([book('a', '5'), book('b', '5')], 'a')).toBeUndefined();
});

// '/planet' shows that the whole path must match, not just its beginning.
test('tabs are known by their addresses', () => {
  const tabs = ['/', '/(tabs)', '/(tabs)/settings?addChild=1', '/plan', '/(tabs)?filter=unread'];
  expect(tabs.filter((route) => !isTabRoute(route))).toEqual([]);
  expect(['/book/1', '/planet', '/faq'].filter(isTabRoute)).toEqual([]);
});
