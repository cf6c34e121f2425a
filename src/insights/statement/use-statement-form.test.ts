/*
 * Runs the form's hook against a test service and a clock that the test sets. One test follows a
 * reading from the phone's store through the sync into the issued statement. The other wakes the
 * app on later days, to see which periods move with the calendar and which stay.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';

import { upsertChild } from '@/store/children';
import { addReadingLog } from '@/store/reading-logs';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { idOf } from '../../../service/catalogue/books';
import { setClock } from '../../../tests/support/clock';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useStatementForm } from './use-statement-form';

test('a statement has the reading that was logged a moment ago', async () => {
  const service = await serviceForTest();
  await signIn(service);
  const child = await upsertChild({ name: 'Mia', birthday: null });
  // This sync comes before the reading is added, so the reading is still only on the phone when
  // the statement is asked for. Without a sync of its own in generate, the statement would have no
  // rows.
  await syncFresh();
  await addReadingLog(idOf('baleine'), child, 15);
  const { result } = renderHook(() => useStatementForm(child));
  // The child and the count of readings load after the first render, and generate needs the
  // child's id.
  await waitFor(() => expect(result.current.mayGenerate).toBe(true));
  const { rows } = await result.current.generate();
  expect(rows).toMatchObject([{ minutes: 15 }]);
  await waitForSyncIdle();
  await service.close();
});

test('this month is the new one after new year’s eve, chosen days stay', async () => {
  // The spy has to be in place before the hook is rendered, or the listeners to call in sleepUntil
  // would not be recorded.
  const listen = jest.spyOn(AppState, 'addEventListener');
  const sleepUntil = (now: string) => {
    setClock(now);
    act(() => listen.mock.calls.forEach(([, hear]) => hear('active')));
  };
  setClock('2026-12-31T20:00');
  const form = renderHook(() => useStatementForm(undefined)).result;
  expect(form.current.period).toEqual({ from: '2026-12-01', to: '2026-12-31' });
  sleepUntil('2027-01-02T08:00');
  expect(form.current.period).toEqual({ from: '2027-01-01', to: '2027-01-02' });
  act(() => form.current.choosePreset('custom'));
  // Months count from 0 here, so 11 is December. The other end stays at 2027-01-02, where choosing
  // the custom preset had frozen it.
  act(() => form.current.setEdge('from', new Date(2026, 11, 24)));
  sleepUntil('2027-01-03T08:00');
  expect(form.current.period).toEqual({ from: '2026-12-24', to: '2027-01-02' });
});
