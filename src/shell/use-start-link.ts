import { router } from 'expo-router';
import { useEffect } from 'react';

import { getCachedChildId } from '@/api/access';
import { getMyUserId } from '@/api/family-members';
import { isGuestNow } from '@/api/guest';
import { getToken } from '@/api/token';
import { joinedBy } from '@/family/invite/joined-by';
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
/**
 * The sign-in page has the invite code in its address. A browser may load this page again after a
 * while in the background. And a visitor who came from a chat may open it in another browser, where
 * nobody has signed in yet. In all other cases, the address is an old bookmark.
 */
async function keepCodeOfPage(): Promise<void> {
  const hasSignedIn = await getMyUserId().catch(() => null);
  if (isLoadedAnew() || !hasSignedIn) await keepLink(address.replace('login', ''));
}
if (address.startsWith('/login?')) void keepCodeOfPage();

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
 * Whether the invitation is of any use here. On a child's own device it isn't, since only grown-ups
 * join a family. And a parent who has joined with this code only wants to open the app.
 */
const isOfUse = async (code: string) =>
  !(await getCachedChildId().catch(() => null)) && (await joinedBy()) !== code;

/** Opens the invitation or the page. If there are both, the page waits until the tabs are back. */
async function follow(): Promise<void> {
  if (invite && !(await isOfUse(invite))) {
    invite = '';
    forgetAddress();
  }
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
