import { type ConfirmedVolumes } from '@/api/catalogue-sets';
import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

/**
 * Tells the user that the set has got its volumes, or that they wait for a review. A sync first
 * brings new volumes to this phone.
 */
export async function notifyVolumesConfirmed(
  bookId: string,
  title: string,
  { status, split, added = 0, queued = 0 }: ConfirmedVolumes,
): Promise<void> {
  const { volumeSheet: t, setIsbn } = currentStrings();
  if (status === 'open') {
    notify(setIsbn.donePending(title), { route: `/book/${bookId}` });
    return;
  }
  await scopeGuard()(syncFresh());
  notify(split ? t.doneSplit(split) : t.doneAdded(added), {
    tone: 'success',
    detail: t.doneDetail(title, queued),
    route: `/book/${bookId}`,
  });
}
