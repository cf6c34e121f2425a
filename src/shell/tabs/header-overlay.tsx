/*
 * Draws the guest badge and the child switcher in the top right corner, over the tabs. A choice in
 * the switcher is only stored; the new child shows after the stored data is loaded again. The
 * overlay also reports its own width, for others to keep clear of.
 */
import { type Href, router, useSegments } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { getCurrentChildId, setCurrentChildId, subscribeCurrentChild } from '@/api/current-child';
import { useHandler } from '@/lib/use-handler';
import { useLoad } from '@/lib/use-load';
import { listChildren } from '@/store/children';
import { subscribeLocalData } from '@/store/db';
import { ChildSwitcher } from '@/ui/child-switcher';
import { setHeaderRoom } from '@/ui/header-room';
import { ShelfColumn, themedStyles } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';

import { GuestBadge } from './guest-badge';

/**
 * Stands between the two buttons and is also added to the reported width: an overlay of 120
 * reports 128.
 */
const GAP = 8;

/** Shows which child the tabs are about, and lets the user choose another one. */
export function HeaderOverlay() {
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  const { margin } = useColumn(ShelfColumn);
  const { isChild } = useMyAccess();
  const family = useChildren();
  return (
    <View
      pointerEvents="box-none"
      onLayout={({ nativeEvent }) => setHeaderRoom(nativeEvent.layout.width + GAP)}
      style={[s.overlay, { top: top + 10, right: margin }]}
    >
      <GuestBadge />
      <ChildSwitcher
        currentId={family.currentId}
        onSelect={(id) => void setCurrentChildId(id)}
        onManage={isChild ? undefined : () => router.navigate('/(tabs)/settings' as Href)}
      >
        {family.children}
      </ChildSwitcher>
    </View>
  );
}

const NOBODY = { children: [], currentId: null };

/**
 * Loads the children and the current one together, so that both come from the same run. It loads
 * again when local data or the current child changes.
 */
function useChildren() {
  // For `/(tabs)/settings` this is `settings`. It serves only as a signal to load again after a
  // change of tab.
  const tab = (useSegments() as string[])[1];
  const { data, error, reload } = useLoad(async () => {
    const [children, currentId] = await Promise.all([listChildren(), getCurrentChildId()]);
    return { children, currentId };
  });
  const look = useHandler(reload);
  useEffect(() => {
    // Both subscriptions must be stopped on unmount, or they would go on calling `look`.
    const stops = [subscribeLocalData(look), subscribeCurrentChild(look)];
    return () => stops.forEach((stop) => stop());
  }, [look]);
  useEffect(look, [look, tab]);
  useEffect(() => {
    if (error) console.warn('[children]', error);
  }, [error]);
  return data ?? NOBODY;
}

const useStyles = themedStyles(() => ({
  overlay: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    gap: GAP,
  },
}));
