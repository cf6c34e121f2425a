import { type ConfirmedVolumes } from '@/api/catalogue-sets';
import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { currentStrings } from '@/strings';
import { syncFresh } from '@/sync';

/** The set has its volumes; by the time it is told, this phone has them too. */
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
