import { isRunningInExpoGo } from 'expo';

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

/** The development host app has none. */
export const notificationService = async () =>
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

/** Shows it now. */
export async function postNotification(
  channelId: string,
  { title, body, data }: SystemNotification,
): Promise<void> {
  const service = await notificationService();
  await service?.scheduleNotificationAsync({
    content: { title, body, data },
    trigger: { channelId },
  });
}

/** Whether the app may notify; `ask` lets the phone ask the user where it still does. */
export async function mayNotify({ ask = false } = {}): Promise<boolean> {
  const service = await notificationService();
  if (!service) return false;
  const now = await service.getPermissionsAsync();
  if (now.granted || !ask || !now.canAskAgain) return now.granted;
  return (await service.requestPermissionsAsync()).granted;
}
