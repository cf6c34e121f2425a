/*
 * Checks that the cover follows a change in the local books table when the plan is loaded again,
 * although the book's id stays the same.
 */
import { render, screen, waitFor } from '@testing-library/react-native';

import { getDb } from '@/store/db';

import { insertBooks } from '../../../tests/support/rows';
import { TodayCover } from './today-cover';

jest.mock('@/ui/cover-thumb', () => ({ CoverThumb: 'CoverThumb' }));

test('a planned book that got another cover shows it once the plan is read again', async () => {
  const shown = () => screen.UNSAFE_getByType('CoverThumb' as never).props.uri;
  await insertBooks({ id: 'owl', cover_url: 'former' });
  render(<TodayCover bookId="owl" title="Owl" picks={[]} />);
  await waitFor(() => expect(shown()).toBe('former'));
  await (await getDb()).run(`UPDATE books SET cover_url = 'new'`);
  // This `[]` is a new array, and that alone stands for a fresh load of the plan.
  screen.rerender(<TodayCover bookId="owl" title="Owl" picks={[]} />);
  await waitFor(() => expect(shown()).toBe('new'));
});
