import { type NoticeOptions, notify } from '@/capsule';
import { isAppActive } from '@/platform/app-state';
import { mayNotify, postNotification } from '@/platform/notifications';

import { prepareChannel } from './notification-channels';

interface OutsideNotice {
  title: string;
  detail?: string | null;
  /** Where a tap leads, in the app or on the web. */
  route?: string | null;
}

/** A notice about how work in the background has ended. */
export interface Receipt
  extends OutsideNotice, Pick<NoticeOptions, 'tone' | 'group' | 'mergeLabel' | 'ref' | 'silent'> {}

async function post({ title, detail = null, route }: OutsideNotice): Promise<void> {
  try {
    await prepareChannel('default');
    await postNotification('default', { title, body: detail, data: route ? { route } : {} });
  } catch (error) {
    console.warn('[notification]', error);
  }
}

/** Shows a system notification, but only while the app isn't in front. */
export async function pushOutsideApp(notice: OutsideNotice): Promise<void> {
  if (!isAppActive()) await post(notice);
}

/**
 * Tells the user how background work has ended: as a notice while the app is in front, as a system
 * notification while it is not. The inbox keeps both.
 */
export async function deliverReceipt(receipt: Receipt): Promise<void> {
  const isOutside = !isAppActive();
  const { title, detail = null, silent = false, ...options } = receipt;
  notify(title, { ...options, detail, unread: true, silent: silent || isOutside });
  if (isOutside) await post(receipt);
}

export async function ensureNotificationPermission(): Promise<boolean> {
  // Android doesn't ask the user before the app has a channel.
  await prepareChannel('default');
  return mayNotify({ ask: true }).catch(() => false);
}
export const hasNotificationPermission = (): Promise<boolean> => mayNotify().catch(() => false);
