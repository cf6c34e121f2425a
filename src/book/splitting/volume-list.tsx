/*
 * Shows the sheet for a set's volume titles and sends the confirmed names on. The request that
 * opened the sheet says where the names came from, and that source decides the intro, the call
 * that stores them and whether a found list can be discarded. After a confirmation, an AI proposal
 * is dismissed, the sheet closes and `notifyVolumesConfirmed` reports the result.
 */
import { confirmVolumes, type VolumeName } from '@/api/catalogue-sets';
import { confirmCatalogProposal, dismissCatalogProposal } from '@/jobs/volume-proposals';
import { scopeGuard } from '@/lib/scope';
import { useAction } from '@/lib/use-action';
import { type UiStrings } from '@/strings';

import { dismissAiSplitProposal } from '../page/ai-split';
import { useBookPage, useSheet } from '../page/book-page';
import { type VolumeListRequest } from '../page/volume-list-request';
import { VolumeListSheet } from '../volumes/volume-list-sheet';
import { notifyVolumesConfirmed } from './tell-confirmed';

/**
 * Stands in while the sheet has no request, so that the code below can read its fields without
 * null checks.
 */
const EMPTY: VolumeListRequest = { source: 'manual', mode: 'split', initial: [] };

function titleOf({ mode, count }: VolumeListRequest, { volumeSheet: t }: UiStrings): string {
  if (mode === 'add') return t.addTitle;
  return count ? t.splitTitleCount(count) : t.splitTitle;
}

function introOf({ source, initial, count }: VolumeListRequest, { volumeSheet: t }: UiStrings) {
  if (source === 'manual') return null;
  if (source === 'photo') return t.introPhoto;
  if (initial.length > 0) return t.introAi;
  return count ? t.introAiNoNames : t.aiNoNames;
}

/**
 * The sheet with the titles of a set's volumes: to type them, or to check those that were found.
 */
export function VolumeList() {
  const { id, book, allVolumes, t } = useBookPage();
  const { visible, need, close } = useSheet('volumeList');
  const request = need ?? EMPTY;
  const confirm = useAction(async (live, names: VolumeName[]) => {
    const isPhoto = request.source === 'photo';
    const confirmed = await scopeGuard()(
      isPhoto ? confirmCatalogProposal(id, names) : confirmVolumes(id, names, request.source),
    );
    // A rejected call never gets here, so the proposal and the open sheet survive a failure. The
    // message below doesn't depend on `live()`, unlike the closing.
    if (request.source === 'ai') dismissAiSplitProposal(id);
    if (live()) close();
    await notifyVolumesConfirmed(id, book.title, confirmed);
  });
  // A photo request counts as found even without names. An AI request with `count` 5 but no names
  // doesn't, so it gets an intro but no discard button.
  const isFound = request.source === 'photo' || request.initial.length > 0;
  const discard = () => {
    if (request.source === 'ai') dismissAiSplitProposal(id);
    else dismissCatalogProposal(id);
    close();
  };
  return (
    <VolumeListSheet
      visible={visible}
      mode={request.mode}
      title={titleOf(request, t)}
      intro={introOf(request, t)}
      initial={request.initial}
      existingCount={allVolumes.length}
      busy={confirm.busy}
      onCancel={() => close()}
      onDiscard={request.source !== 'manual' && isFound ? discard : undefined}
      onConfirm={confirm.run}
    />
  );
}
