import { isRunningInExpoGo } from 'expo';
import { type NotificationResponse } from 'expo-notifications';

/** Where the phone's settings list what may disturb, and how. */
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
  /** The notification's. */
  id: string;
  data: Record<string, unknown>;
}

/** Whether there is anything that shows them while the app is closed. */
export const HAS_NOTIFICATIONS: boolean = true;

/** The development host app has none. */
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

/** Shows it now, or when its time has come. */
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

/** Takes back what is still to be shown; the ids begin with `prefix`. */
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
  /** Whether one that arrives while the app is in front is shown at all. */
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

/** The latest tap, which may have started the app. */
export async function lastNotificationTap(): Promise<NotificationTap | null> {
  const response = (await notificationService())?.getLastNotificationResponse();
  return response ? tapOf(response) : null;
}

/** Nothing that was shown can be tapped any more. */
export async function dropShownNotifications(): Promise<void> {
  const service = await notificationService();
  service?.clearLastNotificationResponse();
  await service?.dismissAllNotificationsAsync();
}

/** Whether the app may notify; `ask` lets the phone ask the user where it still does. */
export async function mayNotify({ ask = false } = {}): Promise<boolean> {
  const service = await notificationService();
  if (!service) return false;
  const now = await service.getPermissionsAsync();
  if (now.granted || !ask || !now.canAskAgain) return now.granted;
  return (await service.requestPermissionsAsync()).granted;
}
