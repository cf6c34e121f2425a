/*
 * Mounts the log tab and the plan tab over freshly reset local data and lets their first load
 * finish. Later loads are then made to fail, and a first child is added and chosen, so the tab has
 * to load again and show the retry text.
 */
import { act, render, screen, waitFor } from '@testing-library/react-native';

import { setCurrentChildId } from '@/api/current-child';
import * as log from '@/log/tab/load-log';
import { ReadScreen } from '@/log/tab/log-screen';
import * as plan from '@/plan/facts/load-plan';
import { PlanScreen } from '@/plan/tab/plan-screen';
import { upsertChild } from '@/store/children';
import { resetLocalData } from '@/store/db';
import { strings } from '@/strings';

import { OnPhone } from '../support/on-phone';

jest.mock('expo-router', () => ({ useFocusEffect: () => {}, useIsFocused: () => true }));

test.each([
  ['log', ReadScreen, () => jest.spyOn(log, 'loadLog')],
  ['plan', PlanScreen, () => jest.spyOn(plan, 'loadPlan')],
])('if the first child’s %s cannot be loaded, the tab offers to try again', async (_, Tab, spy) => {
  await resetLocalData();
  // The spy still calls the real loader, so the first load succeeds until the rejection is set
  // below.
  const load = spy() as jest.SpyInstance;
  render(<Tab />, { wrapper: OnPhone });
  await waitFor(() => expect(load).toHaveBeenCalled());
  await act(async () => void (await load.mock.results[0]!.value));
  load.mockRejectedValue(new Error('database is locked'));
  await act(async () => setCurrentChildId(await upsertChild({ name: 'Mia', birthday: null })));
  await screen.findByText(strings('zh').errors.crashRetry);
});
