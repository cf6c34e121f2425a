import { type NotificationChannel, type SystemNotification } from '@/platform/notifications';

export type { NotificationChannel, SystemNotification } from '@/platform/notifications';

/** What the phone has shown while the app was not in front, with its channels by name. */
export const shown: (SystemNotification & { channel: string })[] = [];

const channels = new Map<string, string>();

export const setNotificationChannel = async ({ id, name }: NotificationChannel) =>
  void channels.set(id, name);

export const postNotification = async (channelId: string, notification: SystemNotification) =>
  void shown.push({ ...notification, channel: channels.get(channelId)! });

export const mayNotify = async (_options?: { ask?: boolean }) => true;
