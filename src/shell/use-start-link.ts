import { useEffect } from 'react';

import { isGuestNow } from '@/api/guest';
import { getToken } from '@/api/token';
import { inviteCodeIn } from '@/family/switch/invite-code';
import { isLoadedAnew, pageAddress } from '@/platform/page-address';
import { isTabRoute } from '@/ui/navigation';
import { openRoute } from '@/ui/open-route';

import { redirectSystemPath, siteRoute } from './incoming-link';

const address = pageAddress();
/** The page that a link means waits for the sign-in, and so does an invitation. */
let due: string | null = null;
let invite = '';

function keep(route: string | null): void {
  const code = route && inviteCodeIn(route);
  if (code) invite = code;
  else due = route;
}
keep(siteRoute(address));

/** A phone's router opens links by itself, but not for who has to sign in first. */
export async function keepLink(page: string): Promise<void> {
  if (isGuestNow() || (await getToken())) return;
  keep(isTabRoute(page) ? siteRoute(page) : page);
}

// In a browser, the sign-in takes the place of the page that an address of the site means.
const opened = redirectSystemPath({ path: address });
if (opened !== address) void keepLink(opened);
// The sign-in's own address keeps the code, since browsers load a page anew that has rested.
if (address.startsWith('/login?') && isLoadedAnew()) void keepLink(address.replace('login', ''));

/** The invite code that the visitor came with, or has typed. */
export const startInvite = (): string => invite;

/** The field for it says what holds: who empties it doesn't want to hear of the invitation again. */
export const keepInvite = (code: string): void => void (invite = code.toUpperCase());

/** One page at a time: the other opens once the first page is in front again. */
function follow(): void {
  const route = invite ? `/family?code=${invite}` : due;
  if (invite) invite = '';
  else due = null;
  if (route) openRoute(route);
}

/** What the address means opens over the first page. */
export function useStartLink(ready: boolean): void {
  useEffect(() => {
    if (ready) follow();
  }, [ready]);
}
