import { router } from 'expo-router';
import { useEffect } from 'react';

import { getCachedChildId } from '@/api/access';
import { isGuestNow } from '@/api/guest';
import { getToken } from '@/api/token';
import { inviteCodeIn } from '@/family/switch/invite-code';
import { whenDrawn } from '@/lib/when-drawn';
import { isLoadedAnew, pageAddress } from '@/platform/page-address';
import { isTabRoute } from '@/ui/navigation';
import { openRoute } from '@/ui/open-route';

import { redirectSystemPath, siteRoute } from './incoming-link';

const address = pageAddress();
/** The page and the invite code from a link. Both wait until the user has signed in. */
let due: string | null = null;
let invite = '';

function keep(route: string | null): void {
  const code = route && inviteCodeIn(route);
  if (code) invite = code;
  else due = route;
}
keep(siteRoute(address));

/** Keeps the page of a link if the user has to sign in first. Otherwise the router opens it. */
export async function keepLink(page: string): Promise<void> {
  if (isGuestNow() || (await getToken())) return;
  keep(isTabRoute(page) ? siteRoute(page) : page);
}

// In a browser, the link of a shared book may lead to the sign-in first. So its page is kept.
const opened = redirectSystemPath({ path: address });
if (opened !== address) void keepLink(opened);
// A browser may load a page again that was in the background for a while. So the invite code also
// stands in the address of the sign-in page, and is read from there.
if (address.startsWith('/login?') && isLoadedAnew()) void keepLink(address.replace('login', ''));

/** The invite code that the visitor came with, or has typed. */
export const startInvite = (): string => invite;

/** Keeps what stands in the invite field. A user who empties the field wants no invitation. */
export const keepInvite = (code: string): void => void (invite = code.toUpperCase());

/** Takes the link out of the tab's address. Otherwise each reload of the page would open it again. */
function forgetAddress(): void {
  if (!siteRoute(address)) return;
  const names = [...new URLSearchParams(address.split('?')[1]).keys()];
  router.setParams(Object.fromEntries(names.map((name) => [name, undefined])));
}

/**
 * Opens the invitation or the page. If there are both, the page waits until the tabs are back. A
 * child's device opens no invitation, since only grown-ups join a family.
 */
async function follow(): Promise<void> {
  if (invite && (await getCachedChildId().catch(() => null))) invite = '';
  const route = invite ? `/family?code=${invite}` : due;
  if (invite) invite = '';
  else due = null;
  if (!route) return;
  forgetAddress();
  // If the page opened at once, the router might never write the address without the link.
  whenDrawn(() => openRoute(route));
}

/** Once the first page is ready, opens the link's page over it. */
export function useStartLink(ready: boolean): void {
  useEffect(() => {
    if (ready) void follow();
  }, [ready]);
}
