/*
 * Connects a child's wall to the two sheets above it. A tap or a badge link sets `pick`, which
 * opens the milestone sheet; sharing from there closes it and then sets `shared`, which opens the
 * share sheet. Opening a book or list leaves by the same path and ends in a navigation.
 */
import { type Href, router } from 'expo-router';
import { useState } from 'react';

import { useAfterSheet } from '@/ui/use-after-sheet';
import { useUiLang } from '@/ui/use-strings';

import { type EarnedBadge } from '../badge';
import { BadgeShareSheet } from '../share/badge-share-sheet';
import { MilestoneSheet } from '../sheet/milestone-sheet';
import { type MilestonePick } from '../sheet/pick';
import { ChildWall } from './child-wall';
import { type BadgeLinkTarget, useBadgeLink } from './use-badge-link';
import { type ChildWallData } from './use-child-wall';

interface ChildPartProps {
  wall: ChildWallData;
  link: BadgeLinkTarget;
}

/** A child's wall with the sheets that it opens. */
export function ChildPart({ wall, link }: ChildPartProps) {
  const { state, members, children, childId } = wall;
  const uiLang = useUiLang();
  const [pick, setPick] = useState<MilestonePick | null>(null);
  const [shared, setShared] = useState<EarnedBadge | null>(null);
  const after = useAfterSheet();
  // Besides opening the linked badge, this gives back a function that a tap uses to call the link
  // off.
  const callOff = useBadgeLink(link, state.earned, (badge) => setPick({ kind: 'earned', badge }));
  const leaveFor = (act: () => void) => {
    // Registered before the pick is cleared, so that the action is already waiting when the sheet
    // reports through `onClosed` that it has closed.
    after.then(act);
    setPick(null);
  };
  // The id is encoded for the route, so that one with a slash, such as a/b, stays a single path
  // segment: /book/a%2Fb.
  return (
    <>
      <ChildWall
        state={state}
        members={members}
        onPick={(picked) => {
          // The link and the tap set the same `pick`, so the link is called off first.
          callOff();
          setPick(picked);
        }}
      />
      <MilestoneSheet
        pick={pick}
        state={state}
        members={members}
        onClose={() => setPick(null)}
        onClosed={after.onClosed}
        onShare={(badge) => leaveFor(() => setShared(badge))}
        onOpen={({ route, id }) =>
          leaveFor(() => router.push(`/${route}/${encodeURIComponent(id)}` as Href))
        }
      />
      <BadgeShareSheet
        visible={!!shared}
        onClose={() => setShared(null)}
        badge={shared}
        child={children.find(({ id }) => id === childId) ?? null}
        uiLang={uiLang}
      />
    </>
  );
}
