import {
  refreshAccess,
  setCachedChildId,
  setCachedChildPerms,
  setCachedMembership,
  setCachedPerms,
} from '@/api/access';
import { adoptFamilySnapshot, adoptInvites } from '@/api/family-snapshot';
import { adoptCoverCdn } from '@/api/server';
import { type SyncRequest, type SyncResponse } from '@/api/wire/sync';
import { currentScopeEpoch } from '@/lib/scope';
import { within } from '@/lib/within';
import { bumpLocalRev } from '@/store/db';
import { pruneScanShots } from '@/store/scan-shots';

import { adoptBroadcasts } from './broadcasts';
import { adoptBuiltinCopy } from './builtin-copy';
import { flushChildProfileConsent } from './child-consent';
import { adoptChildNotices } from './child-notices';
import {
  announceChildFinishes,
  announceChildNotes,
  announceMergedSets,
  announceWishEvents,
} from './family-events';
import { tellRenamedBooks } from './former-ids';
import { tellRemoteLogs } from './listeners';
import { pushLocationPhotos } from './location-photos';
import { type PageNews } from './page-news';
import {
  adoptComplaintUpdates,
  adoptCoverUpdates,
  adoptCredentialChanges,
  adoptNameResets,
} from './service-news';
import { type BookRemap, homeDecorSlots, scanDraftSlots, shelfBatchSlots } from './slots';
import { refreshWishEditions } from './wish-editions';

const PHOTOS_MS = 3000;

interface DonePage {
  answer: SyncResponse;
  body: SyncRequest;
  news: PageNews;
  remaps: BookRemap[];
  tombstones: string[];
  historic: boolean;
  isChild: boolean;
  epoch: number;
}

/**
 * Called after an answer of the service has been stored. Announces what is new in it, and hands all
 * that isn't a row, such as rights and notices, to the modules that keep it. Later steps rely on
 * what earlier ones have stored. If a step fails, the others still run.
 */
export async function afterPage(page: DonePage): Promise<void> {
  const { answer, news, remaps, historic, epoch } = page;
  const announce = !historic;
  const holds = () => epoch === currentScopeEpoch();
  const wait = async (step: () => Promise<unknown>) => {
    if (!holds()) return;
    try {
      await step();
    } catch {
      // Most of this comes again with the next answer. Some news may then never be announced.
    }
  };
  const start = (step: () => Promise<unknown>) => void wait(step);

  if (remaps.length > 0) await wait(() => shelfBatchSlots.rekeyShelfBatches.call(remaps));
  await wait(() => setCachedChildId(answer.child_id));
  await wait(() => setCachedChildPerms(answer.child_perms));
  await wait(() => adoptCoverCdn(answer.cover_cdn));
  await wait(() => (answer.perms ? setCachedPerms(answer.perms) : refreshAccess()));
  await wait(() => setCachedMembership('active'));
  const { family } = answer;
  if (family) await wait(() => adoptFamilySnapshot(family, { announce: !answer.child_id }));

  start(() => announceChildFinishes(news.finishes));
  start(() => announceMergedSets(news.mergedSets));
  if (news.remoteLogs.length > 0 && holds()) tellRemoteLogs(news.remoteLogs);
  for (const pick of news.picks) start(() => scanDraftSlots.addPendingPickDraft.call(pick));
  for (const id of page.tombstones) start(() => scanDraftSlots.dropScanDraftsForBook.call(id));
  if (remaps.length > 0 && holds()) {
    tellRenamedBooks(remaps);
    // Screens have already loaded the changed rows, but may have looked for a book under its former
    // id. So they load once more.
    bumpLocalRev();
  }
  start(() => announceChildNotes(news.notes));
  start(() => announceWishEvents(news.wishes));
  start(() =>
    shelfBatchSlots.adoptChildShelfBatches.call(answer.child_shelf_batches, { announce }),
  );
  start(() => adoptChildNotices(answer.child_notices, { announce }));
  start(() => flushChildProfileConsent());
  if (touchesWishes(page)) start(() => refreshWishEditions({ announce }));
  await wait(() => adoptInvites(answer.invites, { announce: true }));
  start(() => adoptNameResets(answer.name_resets));
  start(() => adoptComplaintUpdates(answer.complaint_updates));
  start(() => adoptCoverUpdates(answer.cover_updates));
  start(() => adoptCredentialChanges(answer.credential_changes));
  start(() => adoptBroadcasts(answer.broadcasts, answer.broadcasts_withdrawn, answer.bulletins));
  start(() => adoptBuiltinCopy(answer.builtin_copy));
  start(() => homeDecorSlots.adoptHomeDecor.call(answer.home_decor));
  await wait(() => pruneScanShots());
  // On a thin connection, a photo takes minutes. The next sync, with a reading or a new child,
  // mustn't wait for it.
  await wait(() => within(PHOTOS_MS, pushLocationPhotos(), null));
}

/**
 * Whether shelf or wishes have changed: the family may now own a wished book in another edition.
 */
function touchesWishes({ answer, body, isChild }: DonePage): boolean {
  const changed = (table: string) =>
    Boolean(body.changes[table]?.length || answer.changes?.[table]?.length);
  return !isChild && (body.since === 0 || changed('family_books') || changed('wishlist'));
}
