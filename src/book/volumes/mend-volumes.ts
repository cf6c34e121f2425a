import { type BookPage } from '../page/book-page';
import { reportVolumes } from '../report/volume-report';
import { typeVolumes } from '../splitting/split-asks';

const completing = ({ run, t }: BookPage) => ({
  label: t.setAddVolume,
  run: () => run(typeVolumes),
});

/** What helps where the list of volumes is wrong: the catalogue's is looked at, any other is completed. */
export function mendingVolumes(page: BookPage) {
  const { canReportVolumes, canAddVolume, run, t } = page;
  if (canReportVolumes) return { label: t.setVolumesWrongEntry, run: () => run(reportVolumes) };
  return canAddVolume ? completing(page) : undefined;
}

/** The same where the list itself is seen, which may count more than it names. */
export const listAction = (page: BookPage) =>
  page.canAddVolume ? completing(page) : mendingVolumes(page);
