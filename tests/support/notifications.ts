import type * as Phone from '@/platform/notifications';

/** The notifications that the phone has shown, with the names of their channels. */
export const shown: (Phone.SystemNotification & { channel: string })[] = [];
/** The notifications that the phone is to show later. */
export let later: (Phone.SystemNotification & { id: string; at: Date; channel: string })[] = [];

const channels = new Map<string, string>();
let ways: Parameters<typeof Phone.followNotifications>[0] | null = null;
let lastTap: Phone.NotificationTap | null = null;

/** The user taps a notification. If the app doesn't listen yet, the phone remembers the tap. */
export function tap(last: Phone.NotificationTap): void {
  lastTap = last;
  ways?.onTap(last);
}
export const showsInFront = (data: Record<string, unknown>) => ways?.showsInFront(data);

export const HAS_NOTIFICATIONS = true;

export const setNotificationChannel: typeof Phone.setNotificationChannel = async ({ id, name }) =>
  void channels.set(id, name);

export const postNotification: typeof Phone.postNotification = async (
  channelId,
  notification,
  when,
) => {
  const channel = channels.get(channelId)!;
  if (when) later.push({ ...notification, ...when, channel });
  else shown.push({ ...notification, channel });
};

export const cancelLaterNotifications = async (prefix: string) =>
  void (later = later.filter(({ id }) => !id.startsWith(prefix)));

export const followNotifications: typeof Phone.followNotifications = async (follow) =>
  void (ways = follow);

export const lastNotificationTap = async () => lastTap;

export const dropShownNotifications = async () => {
  lastTap = null;
  shown.length = 0;
};

let allowed = true;
/** The user lets the app notify, or refuses. */
export const allowNotifications = (allow: boolean): void => void (allowed = allow);
export const mayNotify = async (_options?: { ask?: boolean }) => allowed;
