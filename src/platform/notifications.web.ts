/*
 * Gives browsers the same functions as phones, but they do nothing and answer null or false. Their
 * types come from the phone's module, so they must keep fitting it; `import type` loads none of
 * its code.
 */
import type * as Phone from './notifications';

export type { NotificationChannel, NotificationTap, SystemNotification } from './notifications';

/* In a browser, the app shows no notifications. */

export const HAS_NOTIFICATIONS: typeof Phone.HAS_NOTIFICATIONS = false;
export const setNotificationChannel: typeof Phone.setNotificationChannel = async () => {};
export const postNotification: typeof Phone.postNotification = async () => {};
export const cancelLaterNotifications: typeof Phone.cancelLaterNotifications = async () => {};
/**
 * Neither `showsInFront` nor `onTap` is ever called.
 */
export const followNotifications: typeof Phone.followNotifications = async () => {};
export const lastNotificationTap: typeof Phone.lastNotificationTap = async () => null;
export const dropShownNotifications: typeof Phone.dropShownNotifications = async () => {};
export const mayNotify: typeof Phone.mayNotify = async () => false;
