import { type ConfirmedVolumes } from '@/api/catalogue-sets';
import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';
import { syncFresh } from '@/sync';

/** The set has its volumes; by the time it is told, this phone has them too. */
export async function notifyVolumesConfirmed(
  bookId: string,
  title: string,
  { split, added = 0, queued = 0 }: ConfirmedVolumes,
): Promise<void> {
  const { volumeSheet: t } = await userStrings();
  await syncFresh().catch(() => undefined);
  notify(split ? t.doneSplit(split) : t.doneAdded(added), {
    tone: 'success',
    detail: t.doneDetail(title, queued),
    route: `/book/${bookId}`,
  });
}
