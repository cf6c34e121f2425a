import { type NoticeOptions, notify } from '@/capsule';
import { isAppActive } from '@/platform/app-state';
import { mayNotify, postNotification, setNotificationChannel } from '@/platform/notifications';
import { currentStrings } from '@/strings';

export interface OutsideNotice {
  title: string;
  detail?: string | null;
  /** An app route or a web address. */
  route?: string | null;
}

/** What background work has come to. */
export interface Receipt
  extends OutsideNotice, Pick<NoticeOptions, 'tone' | 'group' | 'mergeLabel'> {}

const CHANNEL = 'default';
/** The name that the phone's settings show, which follows the app's language. */
let shownName: string | null = null;

async function prepareChannel(): Promise<void> {
  const { name, description } = currentStrings().notifyChannel;
  if (name === shownName) return;
  await setNotificationChannel({ id: CHANNEL, name, description });
  shownName = name;
}

async function post({ title, detail = null, route }: OutsideNotice): Promise<void> {
  try {
    await prepareChannel().catch(() => undefined);
    await postNotification(CHANNEL, { title, body: detail, data: route ? { route } : {} });
  } catch (error) {
    console.warn('[notification]', error);
  }
}

/** Tells who has the app open elsewhere or in a pocket. */
export async function pushOutsideApp(notice: OutsideNotice): Promise<void> {
  if (!isAppActive()) await post(notice);
}

/**
 * Tells the user how background work has ended: as a notice while the app is in front, as a system
 * notification while it is not. The inbox keeps both.
 */
export async function deliverReceipt(receipt: Receipt): Promise<void> {
  const isOutside = !isAppActive();
  const { title, detail = null, ...options } = receipt;
  notify(title, { ...options, detail, unread: true, silent: isOutside });
  if (isOutside) await post(receipt);
}

export const ensureNotificationPermission = (): Promise<boolean> =>
  mayNotify({ ask: true }).catch(() => false);
export const hasNotificationPermission = (): Promise<boolean> => mayNotify().catch(() => false);
