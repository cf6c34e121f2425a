import { fireEvent, render, screen } from '@testing-library/react-native';

import { HomeRow } from './home-row';

test('an impatient tap on a link neither repeats nor takes back what the first has done', () => {
  const act = jest.fn();
  const row = (action: string) => <HomeRow label="Reading plan" action={action} onAction={act} />;
  const tap = (timeStamp: number) => fireEvent.press(screen.getByRole('button'), { timeStamp });
  render(row('Add to plan'));
  tap(1000);
  tap(1200);
  screen.rerender(row('Remove'));
  tap(1500);
  expect(act).toHaveBeenCalledTimes(1);
  tap(2500);
  expect(act).toHaveBeenCalledTimes(2);
});
