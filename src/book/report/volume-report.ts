import { fetchPendingVolumeReport } from '@/api/catalogue-sets';
import { notify } from '@/capsule';

import { type LivePage } from '../page/book-page';

/** Opens the report of a wrong list of volumes, unless the last one is still being judged. */
export async function reportVolumes(page: LivePage): Promise<void> {
  const { id, volumeReport, sheets, t } = page;
  const pending = await fetchPendingVolumeReport(id).catch(() => volumeReport);
  if (!page.isOpen()) return;
  if (pending?.status === 'judging') {
    notify(t.serverErrors.volume_report_busy, { route: `/book/${id}` });
  } else if (await page.isFree()) {
    sheets.open('volumeReport', { pending });
  }
}
