/*
 * Runs the check-in hook against the real local store and checks what is left after a reading is
 * taken back. Alerts are replaced by a function that presses a button at once, so a question is
 * answered as soon as it is asked. The cases cover when a question comes, which log goes, and
 * whether ended picks return.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { Alert } from 'react-native';

import { type AccessRecord } from '@/api/access';
import { setUiLang } from '@/api/languages';
import { addDays, localDate, parseDay } from '@/lib/day';
import { EMPTY_DRAFT } from '@/log/entry/log-draft';
import { resetLocalData } from '@/store/db';
import { addPlanPick, isPlanPicked } from '@/store/plan-picks';
import { addReadingLog } from '@/store/reading-logs';

import { insert, insertBooks, rowsOf } from '../../../tests/support/rows';
import { type PlanState } from '../facts/use-plan';
import { useCheckIn } from './use-check-in';

// The columns are the case, the age of the log in days, the end of the question's text if another
// person signed the log, the button to press (null if no question may come), and how many of Mia's
// logs remain.
test.each([
  ['today’s goes at once', 0, null, null, 0],
  ['an older one is asked about', 190, null, 'Delete', 0],
  ['an older one stays without a yes', 190, null, 'Cancel', 1],
  ['the other parent’s is asked about, by name', 0, ' · to Mia · with Dad', 'Cancel', 1],
  ['so is what she read alone', 0, ' · Mia on their own', 'Cancel', 1],
])('a check-in that is taken back: %s', async (_, daysAgo, says, answer, left) => {
  await resetLocalData();
  await setUiLang('en');
  await insertBooks({ id: 'moon' });
  await insert('children', { id: 'mia', name: 'Mia' });
  const day = addDays(localDate(), -daysAgo);
  const signer = says ? { userId: 'dad', userName: 'Dad' } : undefined;
  // The expected text also decides the mode: the one containing "with" needs a shared reading, and
  // every other case is logged as solo.
  const mode = says?.includes('with') ? 'together' : 'solo';
  await addReadingLog('moon', 'mia', 10, null, daysAgo > 0 ? parseDay(day) : null, {
    signer,
    mode,
  });
  // Mia's brother reads the book later. That log must not be taken back instead.
  await addReadingLog('moon', 'leo', 10);
  const alert = jest.spyOn(Alert, 'alert').mockImplementation((__, ___, buttons) => {
    buttons!.find(({ text }) => text === answer)!.onPress!();
  });

  const child = { id: 'mia', name: 'Mia' };
  // The plan starts on the day of the log, so even a log that is 190 days old belongs to it.
  const data = { child, plan: { created_at: `${day} 08:00:00` }, days: [] };
  const access = { canLog: true, isManager: true } as AccessRecord;
  const { result } = renderHook(() =>
    useCheckIn({ data, reload() {} } as never as PlanState, access),
  );
  // Today's date is passed even for the old log. The lookup for the exact day then finds nothing
  // of Mia's, and the one for the whole plan has to find it.
  act(() => result.current.check('moon', true, localDate()));
  await waitFor(() => expect(alert).toHaveBeenCalledTimes(answer ? 1 : 0));
  if (says) expect(alert.mock.calls[0]![1]).toMatch(new RegExp(`10 min${says}$`));
  // Mia's log is there from the start, so a case that expects one log would pass before a wrong
  // deletion had time to happen. This pause gives it that time.
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  const hers = `deleted = 0 AND child_id = 'mia'`;
  await waitFor(async () => expect(await rowsOf('reading_logs', hers)).toHaveLength(left));
  alert.mockRestore();
});

test('a check-in that is taken back leaves the book picked for the next plan, and its set', async () => {
  await resetLocalData();
  await insertBooks({ id: 'moon', parent_id: 'set' });
  await insert('children', { id: 'mia', name: 'Mia' });
  const picks = ['moon', 'set'];
  for (const id of picks) await addPlanPick(id, 'mia');
  const picked = () => Promise.all(picks.map((id) => isPlanPicked(id, 'mia')));
  const data = { child: { id: 'mia' }, days: [] };
  const access = { canLog: true, isManager: true } as AccessRecord;
  const { result } = renderHook(() =>
    useCheckIn({ data, reload() {} } as never as PlanState, access),
  );
  act(() => result.current.check('moon', false, localDate()));
  act(() => result.current.submit(EMPTY_DRAFT));
  await waitFor(async () => expect(await picked()).toEqual([false, false]));
  // The hook closes only after it has stored the ended picks under the new log's id. Taking the
  // reading back earlier could find none to restore.
  await waitFor(() => expect(result.current.isOpen).toBe(false));
  act(() => result.current.check('moon', true, localDate()));
  await waitFor(async () => expect(await picked()).toEqual([true, true]));
});

test('a check-in that is taken back on an earlier day leaves today’s', async () => {
  await resetLocalData();
  await insertBooks({ id: 'moon' });
  const monday = addDays(localDate(), -3);
  // Each log has its day as its id, so the row that remains shows which of the two was deleted.
  for (const day of [monday, localDate()]) {
    await insert('reading_logs', { id: day, book_id: 'moon', child_id: 'mia', read_at: day });
  }
  const alert = jest.spyOn(Alert, 'alert').mockImplementation((_, __, buttons) => {
    buttons!.find(({ style }) => style === 'destructive')!.onPress!();
  });
  const data = { child: { id: 'mia' }, plan: { created_at: monday }, days: [] };
  const access = { canLog: true, isManager: true } as AccessRecord;
  const { result } = renderHook(() =>
    useCheckIn({ data, reload() {} } as never as PlanState, access),
  );
  // Today's log is the newer one, so choosing simply the latest log of the plan would delete the
  // wrong one.
  act(() => result.current.check('moon', true, monday));
  await waitFor(async () =>
    expect(await rowsOf('reading_logs', 'deleted = 0')).toMatchObject([{ id: localDate() }]),
  );
  alert.mockRestore();
});
