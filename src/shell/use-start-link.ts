import { useEffect } from 'react';

import { isGuestNow } from '@/api/guest';
import { getToken } from '@/api/token';
import { inviteCodeIn } from '@/family/switch/invite-code';
import { isLoadedAnew, pageAddress } from '@/platform/page-address';
import { isTabRoute } from '@/ui/navigation';
import { openRoute } from '@/ui/open-route';

import { redirectSystemPath, siteRoute } from './incoming-link';

const address = pageAddress();
let due = siteRoute(address);

/** A phone's router opens links by itself, but not for who has to sign in first. */
export async function keepLink(page: string): Promise<void> {
  if (isGuestNow() || (await getToken())) return;
  due = isTabRoute(page) ? siteRoute(page) : page;
}

// In a browser, the sign-in takes the place of the page that an address of the site means.
const opened = redirectSystemPath({ path: address });
if (opened !== address) void keepLink(opened);
// The sign-in's own address keeps the code, since browsers load a page anew that has rested.
if (address.startsWith('/login?') && isLoadedAnew()) void keepLink(address.replace('login', ''));

/** The invite code that the visitor came with. */
export const startInvite = (): string => (due && inviteCodeIn(due)) ?? '';

/** A new account has joined with it, or the visitor doesn't want it: nothing is left to open. */
export function dropInvite(): void {
  if (startInvite()) due = null;
}

function follow(): void {
  const route = due;
  due = null;
  if (route) openRoute(route);
}

/** What the address means opens over the first page. */
export function useStartLink(ready: boolean): void {
  useEffect(() => {
    if (ready) follow();
  }, [ready]);
}
