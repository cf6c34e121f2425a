/*
 * Runs the poster host against the local store while a child finishes a book with a sheet open.
 * Two things become due, a book poster and a badge poster, and both must hold back until the sheet
 * has closed and then come singly. The test follows the text on screen, the stored keys that note
 * what was shown, and the flag that reports a celebration in progress.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { SafeAreaProvider } from 'react-native-safe-area-context';

import { setToken } from '@/api/token';
import { setCelebrating, subscribeCelebrating } from '@/lib/celebrating';
import { resetLocalData } from '@/store/db';
import { kvDel, kvGet, kvSet } from '@/store/kv';
import { setCurrentUiLang } from '@/strings';
import { pushOverlay } from '@/ui/overlay';

import { addReadingLog } from '@/store/reading-logs';
import { insert, insertBooks } from '../../tests/support/rows';
import { celebrateFinishedBook } from './celebrate';
import { CelebrationHost } from './celebration-host';
import { checkMilestones } from './settling';

/**
 * Jest lifts `jest.mock` above the imports and lets its factory refer to outer variables only if
 * their names start with `mock`. The value is read at call time, so a test can change it.
 */
let mockPage = '(tabs)';
jest.mock('expo-router', () => ({
  useSegments: () => [mockPage],
  usePathname: () => mockPage,
}));

/** The close button only appears once the share button beside it has shown its label. */
const close = async () => fireEvent.press(await screen.findByLabelText('Close'));

/**
 * Real time passes inside `act`, so state that the host's timers set is rendered before the next
 * expectation.
 */
const wait = (ms: number) => act(() => new Promise((resolve) => setTimeout(resolve, ms)));

beforeEach(async () => {
  await resetLocalData();
  await kvDel('milestones_seen_mia');
  await kvDel('celebrated_book_mia_moon');
  await setToken('secret');
  await kvSet('last_synced_at', 'now');
  await insert('children', { id: 'mia', name: 'Mia' });
  await insertBooks({ id: 'moon', title: '月亮猫', shelved: true });
  setCurrentUiLang('en');
  mockPage = '(tabs)';
});
afterEach(() => setToken(null));

test('one poster after the other, and none in the way', async () => {
  const flags: boolean[] = [];
  const leave = subscribeCelebrating((is) => void flags.push(is));
  const frame = { x: 0, y: 0, width: 390, height: 844 };
  const insets = { top: 0, right: 0, bottom: 0, left: 0 };
  render(
    <SafeAreaProvider initialMetrics={{ frame, insets }}>
      <CelebrationHost />
    </SafeAreaProvider>,
  );
  const closeSheet = pushOverlay();
  await wait(0);

  await addReadingLog('moon', 'mia', 10, null, null, { finished: true });
  // The badges are announced before the book, yet the book's poster is expected first: the host
  // takes a waiting celebration ahead of waiting badges.
  await act(async () => {
    await checkMilestones('mia');
    await celebrateFinishedBook('moon', 'mia');
  });
  // Longer than the host's pause of 500 ms, so it is the open sheet that holds the posters back,
  // not the pause.
  await wait(700);
  // While a sheet is open, the posters wait, and nothing is noted as shown yet.
  expect(screen.queryByText('Finished')).toBeNull();
  expect(await kvGet('celebrated_book_mia_moon')).toBeNull();

  act(closeSheet);
  await wait(800);
  expect(screen.getByText('Finished')).toBeTruthy();
  expect(await kvGet('celebrated_book_mia_moon')).toBe('1');
  expect(screen.queryByText('Page one')).toBeNull();

  await close();
  await wait(1500);
  expect(screen.getByText('Page one')).toBeTruthy();
  expect(await kvGet('milestones_seen_mia')).toContain('first');
  await close();
  await wait(1500);
  expect(screen.queryByText('Page one')).toBeNull();
  // No `false` between the two posters: the badges already wait in the host's state while the
  // book's poster closes, so the flag stays up until both are gone.
  expect(flags).toEqual([false, true, false]);
  leave();
  setCelebrating(false);
});
