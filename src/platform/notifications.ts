import { isRunningInExpoGo } from 'expo';
import { type NotificationResponse } from 'expo-notifications';

/**
 * A kind of notification. Android lists these in its settings, where users choose how each kind may
 * disturb them.
 */
export interface NotificationChannel {
  id: string;
  name: string;
  description: string;
}

export interface SystemNotification {
  title: string;
  body: string | null;
  data: Record<string, string>;
}

export interface NotificationTap {
  /** The id of the notification that was tapped. */
  id: string;
  data: Record<string, unknown>;
}

/** Whether notifications can be shown while the app is closed; in browsers they can't. */
export const HAS_NOTIFICATIONS: boolean = true;

/** Null in Expo Go, the host app for development, which has no notifications. */
const notificationService = async () =>
  isRunningInExpoGo() ? null : import('expo-notifications').catch(() => null);

export async function setNotificationChannel({
  id,
  name,
  description,
}: NotificationChannel): Promise<void> {
  const service = await notificationService();
  await service?.setNotificationChannelAsync(id, {
    name,
    description,
    importance: service.AndroidImportance.HIGH,
    sound: null,
    enableVibrate: true,
    vibrationPattern: [0, 250],
  });
}

/** Shows a notification: at the time in `later`, or at once without it. */
export async function postNotification(
  channelId: string,
  { title, body, data }: SystemNotification,
  later?: { id: string; at: Date },
): Promise<void> {
  const service = await notificationService();
  await service?.scheduleNotificationAsync({
    identifier: later?.id,
    content: { title, body, data },
    trigger: later
      ? { type: service.SchedulableTriggerInputTypes.DATE, date: later.at, channelId }
      : { channelId },
  });
}

/** Cancels the scheduled notifications whose ids begin with `prefix`. */
export async function cancelLaterNotifications(prefix: string): Promise<void> {
  const service = await notificationService();
  for (const { identifier } of (await service?.getAllScheduledNotificationsAsync()) ?? []) {
    if (identifier.startsWith(prefix)) await service?.cancelScheduledNotificationAsync(identifier);
  }
}

const tapOf = ({ notification: { request } }: NotificationResponse): NotificationTap => ({
  id: request.identifier,
  data: request.content.data ?? {},
});

interface NotificationWays {
  /** Whether a notification that arrives while the app is in front is shown at all. */
  showsInFront: (data: Record<string, unknown>) => boolean;
  onTap: (tap: NotificationTap) => void;
}

export async function followNotifications({ showsInFront, onTap }: NotificationWays) {
  const service = await notificationService();
  service?.setNotificationHandler({
    async handleNotification({ request }) {
      const shows = showsInFront(request.content.data ?? {});
      return {
        shouldShowBanner: shows,
        shouldShowList: shows,
        shouldPlaySound: false,
        shouldSetBadge: false,
      };
    },
  });
  service?.addNotificationResponseReceivedListener((response) => onTap(tapOf(response)));
}

/** The latest tap on a notification. It may be what has started the app. */
export async function lastNotificationTap(): Promise<NotificationTap | null> {
  const response = (await notificationService())?.getLastNotificationResponse();
  return response ? tapOf(response) : null;
}

/** Removes all notifications that the phone still shows, and forgets the latest tap. */
export async function dropShownNotifications(): Promise<void> {
  const service = await notificationService();
  service?.clearLastNotificationResponse();
  await service?.dismissAllNotificationsAsync();
}

/**
 * Whether the app may show notifications. With `ask`, the user is first asked for the permission,
 * if it is missing and the phone still lets the app ask.
 */
export async function mayNotify({ ask = false } = {}): Promise<boolean> {
  const service = await notificationService();
  if (!service) return false;
  const now = await service.getPermissionsAsync();
  if (now.granted || !ask || !now.canAskAgain) return now.granted;
  return (await service.requestPermissionsAsync()).granted;
}
