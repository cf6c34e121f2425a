import { type BookPage } from '../page/book-page';
import { reportVolumes } from '../report/volume-report';
import { typeVolumes } from '../splitting/split-asks';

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
