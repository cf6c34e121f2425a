/*
 * Checks what the app's text component changes before a text is shown or spoken: the placeholder
 * title, the order of mixed-direction lines, and announcements. Rendered output is compared for
 * the first two. For the third, a mocked `announce` collects what would be said.
 */
import { render, screen } from '@testing-library/react-native';

import { upsertTask } from '@/capsule';
import { PENDING_TITLE } from '@/lib/book-title';
import { announce } from '@/platform/announce';
import { setCurrentUiLang, strings } from '@/strings';

import { Text } from './text';

jest.mock('@/platform/announce', () => ({ announce: jest.fn() }));

// The language is shared by the whole module, so a test that changes it must not pass it on to the
// next.
afterEach(() => setCurrentUiLang('zh'));

test('a book without a name is called so in the user’s language', () => {
  setCurrentUiLang('en');
  render(<Text>{PENDING_TITLE}</Text>);
  expect(screen.getByText(strings('en').badgePending)).toBeTruthy();
  // Inside a longer string the component would miss the placeholder, as it compares the whole
  // child, so `bookTitle` has to replace it too.
  expect(strings('en').common.bookTitle(PENDING_TITLE)).toBe('“Unidentified”');
});

test('a name that is read from the right leaves the rest of its line in order', () => {
  render(
    <>
      <Text>{'أحمد · 4 years'}</Text>
      <Text>{'Mia · أحمد · 2×'}</Text>
      <Text>أحمد</Text>
    </>,
  );
  // Left-to-right marks hold the parts around each " · " in place. A name alone has no separator
  // and keeps its own direction, so it stays unmarked.
  expect(screen.getByText('\u200eأحمد\u200e · 4 years')).toBeTruthy();
  expect(screen.getByText('Mia\u200e · أحمد\u200e · 2×')).toBeTruthy();
  expect(screen.getByText('أحمد')).toBeTruthy();
});

test('what comes or changes while nobody touches it is said once, also on phones that know no regions', () => {
  const page = (picked: number, error: string | null) => (
    <>
      <Text>Books</Text>
      <Text accessibilityLiveRegion="polite">
        {picked}
        <Text> picked</Text>
      </Text>
      {error && <Text accessibilityRole="alert">{error}</Text>}
    </>
  );
  render(page(1, null));
  screen.rerender(page(2, null));
  screen.rerender(page(2, 'No connection'));
  screen.rerender(page(2, 'No connection'));
  const question = { id: 'drafts', kind: 'confirm', detail: '' } as const;
  upsertTask({ ...question, title: '1 to answer' });
  upsertTask({ ...question, title: '2 to answer' });
  // "Books" has no role and is not said. The error is said once although it is rendered twice, and
  // a task with the same `id` is not said again when its title changes.
  expect(jest.mocked(announce).mock.calls.flat()).toEqual([
    '1 picked',
    '2 picked',
    'No connection',
    '1 to answer',
  ]);
});
