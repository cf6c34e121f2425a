import { render, screen } from '@testing-library/react-native';

import { PENDING_TITLE } from '@/lib/book-title';
import { setCurrentUiLang, strings } from '@/strings';

import { Text } from './text';

afterEach(() => setCurrentUiLang('zh'));

test('a book without a name is called so in the user’s language', () => {
  setCurrentUiLang('en');
  render(<Text>{PENDING_TITLE}</Text>);
  expect(screen.getByText(strings('en').badgePending)).toBeTruthy();
  expect(strings('en').common.bookTitle(PENDING_TITLE)).toBe('“Identifying”');
});
