import { useEffect } from 'react';

import { isGuestNow } from '@/api/guest';
import { getToken } from '@/api/token';
import { inviteCodeIn } from '@/family/switch/invite-code';
import { pageAddress } from '@/platform/page-address';
import { isTabRoute } from '@/ui/navigation';
import { openRoute } from '@/ui/open-route';

import { siteRoute } from './incoming-link';

let due = siteRoute(pageAddress());
let isInviteUsed = false;

/** A phone's router opens links by itself, but not for who has to sign in first. */
export async function keepLink(page: string): Promise<void> {
  if (isGuestNow() || (await getToken())) return;
  due = isTabRoute(page) ? siteRoute(page) : page;
}

/** The invite code that the visitor came with. */
export const startInvite = (): string => (due && inviteCodeIn(due)) ?? '';

/** Whether signing in takes the code along: then nothing is left to open. */
export const noteInviteUsed = (isUsed: boolean): void => void (isInviteUsed = isUsed);

function follow(): void {
  const route = isInviteUsed && startInvite() ? null : due;
  due = null;
  if (route) openRoute(route);
}

/** What the address means opens over the first page. */
export function useStartLink(ready: boolean): void {
  useEffect(() => {
    if (ready) follow();
  }, [ready]);
}
