/*
 * Checks that both ways out of a reading close the sheet first and act afterwards.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { PauseSheet } from './pause-sheet';
import { SessionProvider } from './session';

jest.mock('expo-router', () => ({ useLocalSearchParams: () => ({ id: 'moon' }) }));

const { coread } = strings('zh');

// Each row pairs the choice to press with the calls it should cause.
test.each([
  [coread.pauseFinish, ['closed', 'finished']],
  [coread.pauseQuit, ['closed', 'thrown away']],
])('on the way out of a reading: %s', async (choice, heard) => {
  // The callbacks share one list, so the comparison covers their order and number: a swapped or
  // additional call would fail.
  const said: string[] = [];
  const say = (what: string) => () => void said.push(what);
  render(
    <SessionProvider>
      <PauseSheet
        visible
        onClose={say('closed')}
        onFinish={say('finished')}
        onQuit={say('thrown away')}
      />
    </SessionProvider>,
    { wrapper: OnPhone },
  );
  fireEvent.press(await screen.findByText(choice));
  expect(said).toEqual(heard);
});
