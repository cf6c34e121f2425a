import { router } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';

import { getMyAccess } from '@/api/access';
import { getCachedMembers, memberSignature } from '@/api/family-members';
import { isGuestNow } from '@/api/guest';
import { listChildren } from '@/store/children';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';
import { waitForFirstSync } from '@/sync/first-sync';
import { backToTabs } from '@/ui/navigation';
import { tell } from '@/ui/questions';

/** The page on which an admin sets up a child's device. */
async function childSetupTarget(): Promise<string> {
  const children = await listChildren().catch(() => []);
  if (children.length === 0) return '/(tabs)/settings?addChild=1';
  return children.length === 1
    ? `/(tabs)/settings?childDevice=${children[0]!.id}`
    : '/(tabs)/settings';
}

/** Otherwise the child would wait for its code, and nobody would know whom to ask. */
async function sayWhoMay(): Promise<void> {
  const admins = (await getCachedMembers()).filter(({ role }) => role !== 'member');
  const { kidEntry: t } = currentStrings();
  await tell(t.askAdmin(admins.flatMap((one) => memberSignature(one) ?? [])), t.onlyAdmins);
}

/** Leads a grown-up who has followed a child's link to where the child's device is set up. */
async function followLink(): Promise<void> {
  // A phone that has just signed in doesn't know yet who is in the family.
  void sync();
  await waitForFirstSync();
  const access = await getMyAccess().catch(() => null);
  const isMember = access && !access.isChild && !isGuestNow();
  backToTabs(router, isMember && access.isManager ? await childSetupTarget() : '/(tabs)');
  if (isMember && !access.isManager) await sayWhoMay();
}

export function ChildSetupScreen() {
  useEffect(() => void followLink(), []);
  return <View />;
}
