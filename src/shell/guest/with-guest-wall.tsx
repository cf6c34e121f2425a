import { useLocalSearchParams } from 'expo-router';
import { type ComponentType, useEffect } from 'react';

import { getMyAccess, useMyAccess } from '@/api/access';
import { useIsGuest } from '@/api/guest';
import { useLoad } from '@/lib/use-load';
import { leavePage } from '@/ui/leave-page';

import { type CaptureParams, mayCapture } from './capture-rules';
import { GuestWall } from './guest-wall';

/**
 * Keeps guests off a page with the camera. On a child's own device, the page only opens for what
 * the child may do.
 */
export function withGuestWall<P extends object>(Screen: ComponentType<P>): ComponentType<P> {
  function Walled(props: P) {
    const params = useLocalSearchParams() as CaptureParams;
    const isGuest = useIsGuest();
    const access = useMyAccess();
    // Waits for the user's rights, since `useMyAccess` refuses nothing until they are loaded.
    const known = useLoad(getMyAccess).data;
    if (isGuest) return <GuestWall />;
    if (!known) return null;
    return mayCapture(access, params) ? <Screen {...props} /> : <ChildBack />;
  }
  Walled.displayName = `withGuestWall(${Screen.displayName || Screen.name || 'Screen'})`;
  return Walled;
}

function ChildBack() {
  useEffect(leavePage, []);
  return null;
}
