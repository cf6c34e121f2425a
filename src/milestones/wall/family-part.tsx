/*
 * Connects the family's wall to its two sheets. A tap or a badge link sets `pick` and opens the
 * badge sheet; sharing or opening a book closes that sheet first and acts afterwards. `data` and
 * `failed` come from the parent, so nothing is loaded here.
 */
import { type Href, router } from 'expo-router';
import { useState } from 'react';

import { type ContribBadge, type FamilyBadges } from '@/api/wire/contributions';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useUiLang } from '@/ui/use-strings';

import { ContribBadgeSheet } from '../contribution-badges/contrib-badge-sheet';
import { MyBadgesBody } from '../contribution-badges/my-badges-body';
import { type ContribBadgePick } from '../contribution-badges/pick';
import { ContribBadgeShareSheet } from '../share/badge-share-sheet';
import { type BadgeLinkTarget, useBadgeLink } from './use-badge-link';

interface FamilyPartProps {
  /**
   * May be null; the badge link then gets an empty list to search.
   */
  data: FamilyBadges | null;
  failed: boolean;
  link: BadgeLinkTarget;
}

/** The family's own wall with the sheets that it opens. */
export function FamilyPart({ data, failed, link }: FamilyPartProps) {
  const uiLang = useUiLang();
  const [pick, setPick] = useState<ContribBadgePick | null>(null);
  const [shared, setShared] = useState<ContribBadge | null>(null);
  const after = useAfterSheet();
  const callOff = useBadgeLink(link, data?.badges ?? [], (badge) =>
    setPick({ kind: 'badge', badge }),
  );
  const leaveFor = (act: () => void) => {
    // The action is handed over before the pick is cleared, since clearing it closes the sheet,
    // whose `onClosed` leads back to `after`.
    after.then(act);
    setPick(null);
  };
  return (
    <>
      <MyBadgesBody
        data={data}
        failed={failed}
        onPick={(picked) => {
          // Comes before the new pick, because the link would set the same state.
          callOff();
          setPick(picked);
        }}
      />
      <ContribBadgeSheet
        pick={pick}
        data={data}
        onClose={() => setPick(null)}
        onClosed={after.onClosed}
        onShare={(badge) => leaveFor(() => setShared(badge))}
        onOpenBook={(id) => leaveFor(() => router.push(`/book/${encodeURIComponent(id)}` as Href))}
      />
      <ContribBadgeShareSheet
        visible={!!shared}
        onClose={() => setShared(null)}
        badge={shared}
        uiLang={uiLang}
      />
    </>
  );
}
