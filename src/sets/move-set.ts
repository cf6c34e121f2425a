/*
 * Files a set under a new place, then starts a sync and shows a notice that leads to the set.
 */
import { notify } from '@/capsule';
import { scopeGuard } from '@/lib/scope';
import { ask } from '@/platform/dialog';
import { countFamilySetStrays, setFamilySetLocation } from '@/store/family-sets';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

/** Moves the set. If some books stand apart from the others, the user decides about them. */
export async function moveSet(
  { id, title }: { id: string; title: string },
  locationId: string,
): Promise<void> {
  const { locScope: t, common, locationSavedToast } = currentStrings();
  const guard = scopeGuard();
  // The count decides whether to ask at all: with 0 strays the whole set moves without a question.
  const strays = await guard(countFamilySetStrays(id, locationId));
  const answer =
    strays === 0
      ? 'all'
      : await guard(
          ask({
            title: t.setTitle,
            text: t.setBody(strays),
            buttons: [
              { label: common.cancel, answer: 'cancel', kind: 'cancel' },
              { label: t.setKeep, answer: 'keep' },
              { label: t.setAll, answer: 'all' },
            ],
          }),
        );
  // Any other answer ends here, before the write, so a cancelled move changes nothing and shows no
  // notice.
  if (answer !== 'keep' && answer !== 'all') return;
  // The last argument says whether the strays move too.
  await setFamilySetLocation(id, locationId, answer === 'all');
  void sync();
  notify(locationSavedToast, {
    tone: 'success',
    detail: common.bookTitle(title),
    route: `/family-set/${id}`,
  });
}
