import { useLocalSearchParams } from 'expo-router';
import { type ComponentType, useEffect } from 'react';

import { getMyAccess, useMyAccess } from '@/api/access';
import { useIsGuest } from '@/api/guest';
import { useLoad } from '@/lib/use-load';
import { leavePage } from '@/ui/leave-page';

import { type CaptureParams, mayCapture } from './capture-rules';
import { GuestWall } from './guest-wall';

/** Keeps guests, and children where they have no business, off a page with the camera. */
export function withGuestWall<P extends object>(Screen: ComponentType<P>): ComponentType<P> {
  function Walled(props: P) {
    const params = useLocalSearchParams() as CaptureParams;
    const isGuest = useIsGuest();
    const access = useMyAccess();
    // Before that a child's device would pass for a parent's.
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
