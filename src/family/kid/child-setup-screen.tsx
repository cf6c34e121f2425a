import { router } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';

import { getMyAccess } from '@/api/access';
import { isGuestNow } from '@/api/guest';
import { listChildren } from '@/store/children';
import { backToTabs } from '@/ui/navigation';

/** The page for a grown-up who has followed a child's link, to set up the child's device. */
async function childSetupTarget(): Promise<string> {
  const access = await getMyAccess().catch(() => null);
  if (!access?.isManager || access.isChild || isGuestNow()) return '/(tabs)';
  const children = await listChildren().catch(() => []);
  if (children.length === 0) return '/(tabs)/settings?addChild=1';
  return children.length === 1
    ? `/(tabs)/settings?childDevice=${children[0]!.id}`
    : '/(tabs)/settings';
}

export function ChildSetupScreen() {
  useEffect(() => void childSetupTarget().then((target) => backToTabs(router, target)), []);
  return <View />;
}
