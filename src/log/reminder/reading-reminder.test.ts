/*
 * Checks which reminders are scheduled as the clock, the readings, the settings and the
 * permissions change. Each test starts on the evening of March 2 with one child and the reminder
 * on at 20:00. Most compare the list `later` of the notification support after a refresh, and the
 * last two look at the stored preference.
 */
import { setCachedChildId, setCachedPerms } from '@/api/access';
import { setUiLang } from '@/api/languages';
import { localDateTime } from '@/lib/day';
import { deleteChild } from '@/store/children';
import { resetLocalData } from '@/store/db';
import { kvDel, kvSet } from '@/store/kv';
import { addReadingLog } from '@/store/reading-logs';

import { abroad, setClock } from '../../../tests/support/clock';
import { allowNotifications, later } from '../../../tests/support/notifications';
import { insert } from '../../../tests/support/rows';
import {
  enableReadingReminder,
  loadReminderPref,
  refreshReadingReminder,
  saveReminderPref,
  setReminderActive,
  shouldAskReminder,
} from './reading-reminder';

/**
 * Some changes start a refresh without waiting for it, so this awaits one of its own before it
 * reads the list. The slice keeps month, day and minute, as in '03-02 20:00'.
 */
const plannedFor = async () => {
  await refreshReadingReminder();
  return later.map(({ at }) => localDateTime(at).slice(5, 16));
};
/**
 * Seven evenings, from 03-02 (2 + 0) to 03-08 (2 + 6).
 */
const ALL = Array.from({ length: 7 }, (_, at) => `03-0${at + 2} 20:00`);

beforeEach(async () => {
  setClock('2026-03-02T19:00:00');
  await resetLocalData();
  allowNotifications(true);
  for (const key of ['reading_reminder', 'reading_reminder_asked']) await kvDel(key);
  await setUiLang('en');
  await insert('children', { id: 'mia', name: 'Mia' });
  // Set each time, because the flag lives in the module and one of the cases below turns it off.
  setReminderActive(true);
  await saveReminderPref({ on: true, h: 20, m: 0 });
});

test('a week is planned, without the days that are over or have a reading', async () => {
  expect(await plannedFor()).toEqual(ALL);
  expect(later[0]).toMatchObject({
    id: 'reading-reminder-2026-03-02',
    title: "What's tonight's book?",
    data: { route: '/(tabs)' },
  });

  // A reading dated yesterday leaves today's reminder in place; only one of today removes it.
  await addReadingLog('b', null, null, null, new Date('2026-03-01T20:00:00'));
  expect(await plannedFor()).toEqual(ALL);
  await addReadingLog('b', 'a sibling');
  expect(await plannedFor()).toEqual(ALL.slice(1));

  // At 21:00 the reminder of the 3rd is over. Of the seven days from the 3rd to the 9th six
  // remain, beginning with the 4th.
  setClock('2026-03-03T21:00:00');
  expect(await plannedFor()).toHaveLength(6);
  expect(later[0]!.id).toBe('reading-reminder-2026-03-04');
});

test.each<[string, () => unknown]>([
  ['it is switched off', () => saveReminderPref({ on: false, h: 20, m: 0 })],
  ['nobody is signed in', () => setReminderActive(false)],
  ['the phone becomes a child’s', () => setCachedChildId('c')],
  ['there is no child any more', () => deleteChild('mia')],
  ['the user may not log readings', () => setCachedPerms({ log: false })],
  ['the phone forbids it', () => allowNotifications(false)],
])('no reminder is left once %s', async (_, change) => {
  // Without this check, an empty list after the change would prove nothing.
  expect(await plannedFor()).not.toEqual([]);
  await change();
  expect(await plannedFor()).toEqual([]);
});

test('after a flight the reminder comes at the same hour of the new place', async () => {
  expect(await plannedFor()).toEqual(ALL);
  await abroad('Pacific/Honolulu', async () => {
    // The clock reads the same as before, but 20:00 is now another moment, so the old plan no
    // longer fits.
    setClock('2026-03-02T19:00:00');
    expect(await plannedFor()).toEqual(ALL);
  });
});

test('another language is another plan, and nothing new is none', async () => {
  await refreshReadingReminder();
  const before = later;
  await refreshReadingReminder();
  // toBe asks for the very same array, so this fails if the unchanged plan was scheduled again.
  expect(later).toBe(before);
  await setUiLang('zh');
  await refreshReadingReminder();
  expect(later[6]!.title).toBe('今晚读什么？');
});

test('what is stored badly reads as the usual time', async () => {
  await kvSet('reading_reminder', '{"on":"yes","h":25,"m":"7"}');
  // Only a real true switches it on, 25 is no hour and falls back to 20, and the text "7" is read
  // as a number.
  expect(await loadReminderPref()).toEqual({ on: false, h: 20, m: 7 });
  await kvSet('reading_reminder', 'null');
  expect(await loadReminderPref()).toEqual({ on: false, h: 20, m: 0 });
});

test('the offer is made once, also to who forbids notifications', async () => {
  await saveReminderPref({ on: false, h: 7, m: 30 });
  expect(await shouldAskReminder()).toBe(true);
  allowNotifications(false);
  expect(await enableReadingReminder()).toBe(false);
  // The offer is marked as made before permission is requested, so a refusal uses it up too but
  // leaves the reminder off.
  expect([await shouldAskReminder(), (await loadReminderPref()).on]).toEqual([false, false]);
  allowNotifications(true);
  expect(await enableReadingReminder()).toBe(true);
  // Turning it on later keeps the time that was stored while it was off.
  expect(await loadReminderPref()).toEqual({ on: true, h: 7, m: 30 });
});
