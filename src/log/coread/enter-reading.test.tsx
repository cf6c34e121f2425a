/*
 * Drives `enterReading` through a small router and counts the open pages, which tells going back
 * from opening anew.
 */
import { act } from '@testing-library/react-native';
import { router, Stack, useNavigationContainerRef } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';

import { setStackContainer } from '@/ui/stack';

import { enterReading } from './enter-reading';

function Root() {
  // `enterReading` reads the stack through this container, so it has to be set before the first
  // call.
  setStackContainer(useNavigationContainerRef());
  return <Stack />;
}

const page = () => null;

test('a reading that was left for its book’s page goes on, and none of another book', () => {
  const app = renderRouter(
    { _layout: Root, index: page, 'book/[id]': page, 'coread/[id]': page },
    { initialUrl: '/' },
  );
  act(() => enterReading('moon', 'set'));
  expect(app.getSearchParams()).toEqual({ id: 'moon', shelve: 'set' });
  // Start page and reading make 2 pages. The book's page makes 3, and entering `moon` drops it
  // again: 2. Then the book's page makes 3, and `bear` is pushed as the fourth.
  for (const [read, pages] of [
    ['moon', 2],
    ['bear', 4],
  ] as const) {
    act(() => router.push('/book/moon'));
    act(() => enterReading(read));
    expect(app.getPathname()).toBe(`/coread/${read}`);
    expect(app.getRouterState()).toHaveProperty('routes.0.state.routes.length', pages);
  }
});
