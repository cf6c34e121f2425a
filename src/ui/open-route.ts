import { type Href, router } from 'expo-router';
import { Linking } from 'react-native';

import { openInAppPage } from '@/api/auth-config';
import { isAppActive, onAppActive } from '@/platform/app-state';

import { armInboxReturn, requestInboxReturn } from './inbox-return';
import { backToTabs, isTabRoute } from './navigation';
import { leaveSheetPages } from './sheet-pages';

/**
 * If another app shows the web page, this one goes to the background within this time. If it is
 * still in front then, it stops waiting for the user to come back.
 */
const LEAVES_WITHIN_MS = 5000;

export const isWebRoute = (route: string): boolean => /^https?:\/\//i.test(route);

/**
 * Opens the page, in the app or on the web, to which a notice, task or link leads. `returnToInbox`
 * opens the inbox once the user is back from there.
 */
export function openRoute(route: string, { returnToInbox = false } = {}): void {
  if (isWebRoute(route)) {
    void openWebPage(route, returnToInbox);
    return;
  }
  if (returnToInbox) armInboxReturn();
  // The tabs are open already, below all other pages. A push would open them a second time.
  if (isTabRoute(route)) backToTabs(router, route);
  else {
    leaveSheetPages(router);
    router.push(route as Href);
  }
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

/**
 * Lets the inbox open when the app comes back to the front after having left it. Returns a function
 * that ends the wait.
 */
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
