import { useEffect } from 'react';

import { onLocalScopeWiped } from '@/lib/scope';
import {
  dropShownNotifications,
  followNotifications,
  lastNotificationTap,
  type NotificationTap,
} from '@/platform/notifications';
import { openRoute } from '@/ui/open-route';

import { prepareChannel } from './notification-channels';

/** The first page has to stand before another one can open over it. */
const SETTLE_MS = 300;

const isReminder = ({ kind }: Record<string, unknown>) => kind === 'reminder';

let isInstalled = false;
/** Somebody is signed in, and the app can navigate. */
let canOpen = false;
let lastOpened: string | null = null;

/**
 * Opens the page of a tapped notification. If the app can't do so yet, `useNotificationColdStart`
 * does it later.
 */
function open({ id, data }: NotificationTap): void {
  const { route } = data;
  if (!canOpen || id === lastOpened || typeof route !== 'string' || !route) return;
  try {
    openRoute(route, { returnToInbox: !isReminder(data) });
    lastOpened = id;
  } catch (error) {
    console.warn('[notification]', error);
  }
}

export function installNotificationRouting(): void {
  if (isInstalled) return;
  isInstalled = true;
  void prepareChannel('default');
  followNotifications({ showsInFront: (data) => !isReminder(data), onTap: open }).catch((error) =>
    console.warn('[notification]', error),
  );
}

/** While `ready`, tapped notifications open their pages, also the one that has started the app. */
export function useNotificationColdStart(ready: boolean): void {
  useEffect(() => {
    if (!ready) return;
    const timer = setTimeout(async () => {
      canOpen = true;
      const tap = await lastNotificationTap().catch(() => null);
      if (tap) open(tap);
    }, SETTLE_MS);
    return () => {
      clearTimeout(timer);
      canOpen = false;
    };
  }, [ready]);
}

/** Notifications that are still shown go with the family's data: they speak of its books. */
onLocalScopeWiped(() => {
  dropShownNotifications().catch(() => undefined);
});
