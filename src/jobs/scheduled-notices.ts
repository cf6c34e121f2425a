import { cancelLaterNotifications, postNotification } from '@/platform/notifications';

import { prepareChannel } from './notification-channels';

/** A reminder for a certain time. */
export interface ScheduledNotice {
  /** Begins with the prefix by which all reminders of its kind are replaced. */
  id: string;
  title: string;
  route: string;
  at: Date;
}

/** Replaces all reminders whose ids begin with `prefix` by these. */
export async function replaceScheduledNotices(
  prefix: string,
  notices: ScheduledNotice[],
): Promise<void> {
  try {
    await prepareChannel('reminder');
    await cancelLaterNotifications(prefix);
    for (const { id, title, route, at } of notices) {
      const data = { route, kind: 'reminder' };
      await postNotification('reminder', { title, body: null, data }, { id, at });
    }
  } catch (error) {
    console.warn('[notification]', error);
  }
}
