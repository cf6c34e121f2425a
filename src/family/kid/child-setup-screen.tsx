import { router, useNavigation } from 'expo-router';
import { useEffect } from 'react';

import { getMyAccess } from '@/api/access';
import { getCachedMembers, getMyMember, memberSignature } from '@/api/family-members';
import { isGuestNow } from '@/api/guest';
import { fetchMe } from '@/api/session';
import { listChildren } from '@/store/children';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';
import { backToTabs } from '@/ui/navigation';
import { PageLoading } from '@/ui/page-loading';
import { tell } from '@/ui/questions';
import { type Navigation, whenInFront } from '@/ui/when-in-front';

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

const LONGEST_WAIT_MS = 10_000;

/** Leads a grown-up who has followed a child's link to where the child's device is set up. */
async function followLink(navigation: Navigation): Promise<void> {
  // A phone that has just signed in doesn't know yet who is in the family. As long as the user's role
  // is unknown, they would count as an admin. And the service gives a child no device before it knows
  // their profile, which a new parent has only just made.
  const myself = getMyMember().then<unknown>((me) => me ?? fetchMe());
  await Promise.all([myself, syncFresh(LONGEST_WAIT_MS)]).catch(() => {});
  const access = await getMyAccess().catch(() => null);
  const isMember = access && !access.isChild && !isGuestNow();
  const target = isMember && access.isManager ? await childSetupTarget() : '/(tabs)';
  whenInFront(navigation, () => {
    backToTabs(router, target);
    if (isMember && !access.isManager) void sayWhoMay();
  });
}

export function ChildSetupScreen() {
  const navigation = useNavigation();
  useEffect(() => void followLink(navigation), [navigation]);
  return <PageLoading />;
}
