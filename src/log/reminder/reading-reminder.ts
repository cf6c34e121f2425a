import { useEffect } from 'react';

import { getMyAccess, keepsLog } from '@/api/access';
import { userStrings } from '@/api/languages';
import { ensureNotificationPermission, hasNotificationPermission } from '@/jobs/receipts';
import { replaceScheduledNotices, type ScheduledNotice } from '@/jobs/scheduled-notices';
import { addDays, localDate, parseDay } from '@/lib/day';
import { inTurn } from '@/lib/in-turn';
import { parseJson } from '@/lib/json';
import { onAppActive } from '@/platform/app-state';
import { HAS_NOTIFICATIONS } from '@/platform/notifications';
import { kvGet, kvSet } from '@/store/kv';
import { hasReadingLogOn, onReadingLogged } from '@/store/reading-logs';
import { subscribeSync } from '@/sync';

import { atTime, clockText } from '../entry/log-draft';

/** Whether the phone asks each day what is read tonight, and at what time. */
interface ReminderPref {
  on: boolean;
  h: number;
  m: number;
}

/** From a streak of so many days on, the log tab offers a daily reminder. */
export const REMINDER_ASK_STREAK = 3;

const PREF = 'reading_reminder';
const ASKED = 'reading_reminder_asked';
const PREFIX = 'reading-reminder-';
/** How many days ahead reminders are scheduled. Phones keep few, and each app start renews them. */
const DAYS_AHEAD = 7;

/** The value, if it is a whole number from 0 to below `end`; otherwise the usual one. */
function within(end: number, value: unknown, usual: number): number {
  const number = Number(value ?? NaN);
  return Number.isInteger(number) && number >= 0 && number < end ? number : usual;
}

export async function loadReminderPref(): Promise<ReminderPref> {
  const { on, h, m } = Object(parseJson(await kvGet(PREF))) as Record<string, unknown>;
  return { on: on === true, h: within(24, h, 20), m: within(60, m, 0) };
}

export async function saveReminderPref(pref: ReminderPref): Promise<void> {
  await kvSet(PREF, JSON.stringify(pref));
  await refreshReadingReminder();
}

export const markReminderAsked = (): Promise<void> => kvSet(ASKED, '1');

/** Turns the reminder on. Returns false if the phone allows the app no notifications. */
export async function enableReadingReminder(): Promise<boolean> {
  await markReminderAsked();
  if (!(await ensureNotificationPermission())) return false;
  await saveReminderPref({ ...(await loadReminderPref()), on: true });
  return true;
}

/** Whether to offer the reminder: only once, and never where there are no notifications. */
export const shouldAskReminder = async (): Promise<boolean> =>
  HAS_NOTIFICATIONS && (await kvGet(ASKED)) !== '1' && !(await loadReminderPref()).on;

export const reminderIsOn = async (): Promise<boolean> =>
  (await loadReminderPref()).on && (await hasNotificationPermission());

export const reminderTimeLabel = (pref: Pick<ReminderPref, 'h' | 'm'>): string =>
  // Not today's date: if the clocks go forward today, the time may not exist.
  clockText(atTime(new Date(2001, 0, 1), pref));

/** Somebody is signed in who can be reminded. */
let active = false;
/**
 * What the scheduled reminders depend on; they are replaced when it changes. Null after a start of
 * the app, since the phone may still have older ones.
 */
let planned: string | null = null;
const OFF = 'off';

async function plan(): Promise<void> {
  const pref = await loadReminderPref();
  const reminds =
    active && pref.on && keepsLog(await getMyAccess()) && (await hasNotificationPermission());
  if (!reminds) {
    if (planned !== OFF) await replaceScheduledNotices(PREFIX, []);
    planned = OFF;
    return;
  }
  const today = localDate();
  const { title } = (await userStrings()).reminder;
  const hasRead = await hasReadingLogOn(today);
  // The key holds the moment, not the hour, since a flight to another time zone moves it.
  const key = [atTime(parseDay(today), pref).getTime(), hasRead, title].join('|');
  if (key === planned) return;

  const notices: ScheduledNotice[] = [];
  for (let ahead = hasRead ? 1 : 0; ahead < DAYS_AHEAD; ahead += 1) {
    const day = addDays(today, ahead);
    const at = atTime(parseDay(day), pref);
    if (at.getTime() > Date.now())
      notices.push({ id: `${PREFIX}${day}`, title, route: '/(tabs)', at });
  }
  await replaceScheduledNotices(PREFIX, notices);
  planned = key;
}

const next = inTurn();

/** Schedules the reminders again if something has changed; settles when that is done. */
export const refreshReadingReminder = (): Promise<void> =>
  next(plan).catch((error) => console.warn('[reading reminder]', error));

export function setReminderActive(now: boolean): void {
  active = now;
  void refreshReadingReminder();
}

onReadingLogged(() => void refreshReadingReminder());

/** Keeps the reminders up to date while `active`, which is undefined until the sign-in is known. */
export function useReadingReminder(active: boolean | undefined): void {
  useEffect(() => {
    if (active === undefined) return;
    setReminderActive(active);
    if (!active) return;
    const stops = [
      onAppActive((inFront) => inFront && void refreshReadingReminder()),
      subscribeSync(({ running }) => !running && void refreshReadingReminder()),
    ];
    return () => stops.forEach((stop) => stop());
  }, [active]);
}
