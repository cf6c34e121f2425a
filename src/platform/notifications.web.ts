import { type NotificationChannel, type SystemNotification } from './notifications';

export type { NotificationChannel, SystemNotification } from './notifications';

/* The app leaves the browser's notifications alone. */

export const setNotificationChannel = async (_channel: NotificationChannel): Promise<void> => {};
export const postNotification = async (_channel: string, _shown: SystemNotification) => {};
export const mayNotify = async (_options?: { ask?: boolean }): Promise<boolean> => false;
