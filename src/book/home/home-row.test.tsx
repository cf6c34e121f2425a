/*
 * Taps a row at chosen times to check which taps count, even when the row's action changes in
 * between.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { HomeRow } from './home-row';

test('an impatient tap neither repeats nor takes back what the first has done, nor opens its row', () => {
  const done: string[] = [];
  const row = (action: string) => (
    <HomeRow
      label="Reading plan"
      action={action}
      onAction={() => done.push(action)}
      onPress={() => done.push('open')}
    />
  );
  const tap = (name: string, timeStamp: number) =>
    fireEvent.press(screen.getByRole('button', { name }), { timeStamp });
  render(row('Add to plan'));
  tap('Add to plan', 1000);
  tap('Add to plan', 1200);
  screen.rerender(row('Remove'));
  tap('Remove', 1500);
  tap('Reading plan', 1700);
  // The taps came 200, 300 and 200 ms after the one before, and an ignored tap counts as the one
  // before too. The next gaps are 800 and 1000 ms, long enough to count.
  expect(done).toEqual(['Add to plan']);
  tap('Reading plan', 2500);
  tap('Remove', 3500);
  expect(done).toEqual(['Add to plan', 'open', 'Remove']);
});
