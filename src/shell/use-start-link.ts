import { useEffect } from 'react';

import { inviteCodeIn } from '@/family/switch/invite-code';
import { pageAddress } from '@/platform/page-address';
import { openRoute } from '@/ui/open-route';

import { siteRoute } from './incoming-link';

let due = siteRoute(pageAddress());

/** The invite code that the visitor came with. Signing in with it leaves nothing to open. */
export function takeInvite(): string {
  const code = due && inviteCodeIn(due);
  if (code) due = null;
  return code ?? '';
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
