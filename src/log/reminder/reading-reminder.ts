import { getMyAccess, keepsLog } from '@/api/access';
import { userStrings } from '@/api/languages';
import { ensureNotificationPermission, hasNotificationPermission } from '@/jobs/receipts';
import { replaceScheduledNotices, type ScheduledNotice } from '@/jobs/scheduled-notices';
import { addDays, localDate, parseDay } from '@/lib/day';
import { inTurn } from '@/lib/in-turn';
import { parseJson } from '@/lib/json';
import { HAS_NOTIFICATIONS } from '@/platform/notifications';
import { kvGet, kvSet } from '@/store/kv';
import { hasReadingLogOn, onReadingLogged } from '@/store/reading-logs';

import { atTime, clockText } from '../entry/log-draft';

/** When to ask what is read tonight, if at all. */
export interface ReminderPref {
  on: boolean;
  h: number;
  m: number;
}

/** From this streak on, the log offers to remind. */
export const REMINDER_ASK_STREAK = 3;

const PREF = 'reading_reminder';
const ASKED = 'reading_reminder_asked';
const PREFIX = 'reading-reminder-';
/** Phones keep few notices; each start of the app plans anew. */
const DAYS_AHEAD = 7;

/** A whole number from 0 up to `end`; else the usual one. */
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

/** Answers whether the phone lets the app remind. */
export async function enableReadingReminder(): Promise<boolean> {
  await markReminderAsked();
  if (!(await ensureNotificationPermission())) return false;
  await saveReminderPref({ ...(await loadReminderPref()), on: true });
  return true;
}

/** Offered once, and never where nothing can remind. */
export const shouldAskReminder = async (): Promise<boolean> =>
  HAS_NOTIFICATIONS && (await kvGet(ASKED)) !== '1' && !(await loadReminderPref()).on;

export const reminderIsOn = async (): Promise<boolean> =>
  (await loadReminderPref()).on && (await hasNotificationPermission());

export const reminderTimeLabel = (pref: Pick<ReminderPref, 'h' | 'm'>): string =>
  // Some days lack an hour; this one doesn't.
  clockText(atTime(new Date(2001, 0, 1), pref));

/** Somebody is signed in who can be reminded. */
let active = false;
/** What the notices were planned from; none after a start, when older ones may still be there. */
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
  // The moment tells the zone too: after a flight the same hour is another one.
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

/** Plans the coming days again where something has changed; settles when that is done. */
export const refreshReadingReminder = (): Promise<void> =>
  next(plan).catch((error) => console.warn('[reading reminder]', error));

export function setReminderActive(now: boolean): void {
  active = now;
  void refreshReadingReminder();
}

onReadingLogged(() => void refreshReadingReminder());
