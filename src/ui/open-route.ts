import { type Href, router } from 'expo-router';
import { Linking } from 'react-native';

import { openInAppPage } from '@/api/auth-config';
import { isAppActive, onAppActive } from '@/platform/app-state';

import { armInboxReturn, requestInboxReturn } from './inbox-return';
import { backToTabs, isTabRoute } from './navigation';

/** The app goes to the background within this time when another app shows the page. */
const LEAVES_WITHIN_MS = 5000;

export const isWebRoute = (route: string): boolean => /^https?:\/\//i.test(route);

/**
 * Where every notice, task and link leads. `returnToInbox` opens the inbox once the user is back
 * from there.
 */
export function openRoute(route: string, { returnToInbox = false } = {}): void {
  if (isWebRoute(route)) {
    void openWebPage(route, returnToInbox);
    return;
  }
  if (returnToInbox) armInboxReturn();
  // The tabs are there once: they are gone back to, never laid over a page.
  if (isTabRoute(route)) backToTabs(router, route);
  else router.push(route as Href);
}

async function openWebPage(address: string, returnToInbox: boolean): Promise<void> {
  const stopWatching = returnToInbox ? watchReturn() : () => {};
  try {
    await openInAppPage(address);
  } catch {
    stopWatching();
    await Linking.openURL(address).catch(() => undefined);
  }
}

/** Asks for the inbox when the app comes back to the front after having left it. */
function watchReturn(): () => void {
  let hasLeft = !isAppActive();
  const timer = setTimeout(() => hasLeft || leave(), LEAVES_WITHIN_MS);
  const stop = onAppActive((active) => {
    if (!active) {
      hasLeft = true;
    } else if (hasLeft) {
      leave();
      requestInboxReturn();
    }
  });
  const leave = () => {
    clearTimeout(timer);
    stop();
  };
  return leave;
}
