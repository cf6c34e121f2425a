import { fetchPendingVolumeReport } from '@/api/catalogue-sets';
import { notify } from '@/capsule';

import { type BookPage, type LivePage } from '../page/book-page';
import { typeVolumes } from '../splitting/split-asks';

/** Opens the report of a wrong list of volumes, unless the last one is still being judged. */
async function reportVolumes(page: LivePage): Promise<void> {
  const { id, volumeReport, sheets, t } = page;
  const pending = await fetchPendingVolumeReport(id).catch(() => volumeReport);
  if (!page.isOpen()) return;
  if (pending?.status === 'judging') {
    notify(t.serverErrors.volume_report_busy, { route: `/book/${id}` });
  } else if (await page.isFree()) {
    sheets.open('volumeReport', { pending });
  }
}

const completing = ({ run, t }: BookPage) => ({
  label: t.setAddVolume,
  run: () => run(typeVolumes),
});

/**
 * How the user can put a wrong list of volumes right: by reporting it if it is the catalogue's own,
 * otherwise by adding volumes.
 */
export function mendingVolumes(page: BookPage) {
  const { canReportVolumes, canAddVolume, run, t } = page;
  if (canReportVolumes) return { label: t.setVolumesWrongEntry, run: () => run(reportVolumes) };
  return canAddVolume ? completing(page) : undefined;
}

/**
 * Like `mendingVolumes`, but for the sheet that shows the list. There, adding comes first, since
 * the set's title may count more volumes than the catalogue lists.
 */
export const listAction = (page: BookPage) =>
  page.canAddVolume ? completing(page) : mendingVolumes(page);
