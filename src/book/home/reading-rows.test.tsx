/*
 * Checks that the reaction row is exposed as a button whose accessible name includes the reaction.
 */
import { render, screen } from '@testing-library/react-native';

import { strings } from '@/strings';

import { type BookPage } from '../page/book-page';
import { reactionRow } from './reading-rows';

test('a screen reader hears how the child liked the book', () => {
  const log = { id: 'l', user_id: 'mum', reaction: 'loved', read_at: '2026-03-01 19:00:00' };
  // Holds just the fields this path reads, hence the cast. The same log serves as the reading and
  // as its reaction.
  const page = {
    access: { hasChild: true },
    ownLogs: [log],
    reactionLogs: [log],
    child: { name: 'Mia' },
    members: [],
    t: strings('en'),
  };
  render(reactionRow(page as unknown as BookPage)!);
  expect(screen.getByRole('button')).toHaveAccessibleName(/Loved/);
});
