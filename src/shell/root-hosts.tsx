/*
 * Puts the app-wide hosts beside each other in one fragment, so that a later one is drawn over an
 * earlier one. The capsule's host also runs the hooks for its tasks and for the return to the
 * inbox.
 */
import { useSegments } from 'expo-router';

import { ReactionHost } from '@/log/reaction/reaction-host';
import { CelebrationHost } from '@/milestones/celebration-host';
import { StoreReviewHost } from '@/settings/store-review-host';
import { ShelfAskHost } from '@/shelf/asks/shelf-ask-host';
import { StatusCapsule } from '@/ui/capsule/status-capsule';
import { openRoute } from '@/ui/open-route';
import { takesNoInbox } from '@/ui/quiet-pages';

import { useAnyInboxOpen } from './inbox/hosts';
import { openInboxHere, useInboxReturn } from './inbox/use-inbox-return';
import { useCapsuleTasks } from './capsule-tasks/use-capsule-tasks';

/** What lies over every page, from the lowest to the highest. */
export const RootHosts = () => (
  <>
    <StatusHost />
    <CelebrationHost />
    <ReactionHost />
    <ShelfAskHost />
    <StoreReviewHost />
  </>
);

/** The capsule. A tap on it can open the inbox. */
function StatusHost() {
  const area: string = useSegments()[0] ?? '';
  useCapsuleTasks();
  // The hook gets both the answer for the present area and the function itself, so it can ask
  // about other areas too.
  useInboxReturn(takesNoInbox(area), takesNoInbox);
  return (
    <StatusCapsule inboxOpen={useAnyInboxOpen()} openInbox={openInboxHere} openRoute={openRoute} />
  );
}
